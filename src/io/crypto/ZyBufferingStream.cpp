#include "io/crypto/ZyBufferingStream.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"

#include <algorithm>

ZyBufferingStream::ZyBufferingStream(ZyStream& substream, std::size_t plainSize, std::size_t codedSize)
    : m_substream(substream), m_plainSize(plainSize), m_codedSize(codedSize)
{
    if (plainSize == 0 || codedSize == 0)
        throw ZyException(ZyTranslate("Buffering stream has not been initialized."), ZyErrorCode::NotInitialized);
}

void ZyBufferingStream::Write(std::span<const std::byte> data)
{
    while (!data.empty())
    {
        const std::size_t count = std::min(data.size(), m_plainSize - m_plain.size());
        m_plain.insert(m_plain.end(), data.begin(), data.begin() + static_cast<std::ptrdiff_t>(count));
        data = data.subspan(count);
        if (m_plain.size() == m_plainSize)
            WriteBlock();
    }
}

void ZyBufferingStream::WriteBlock()
{
    std::vector<std::byte> coded(m_codedSize);
    EncodeBlock(m_plain, coded);
    m_plain.clear();
    m_substream.Write(coded);
}

void ZyBufferingStream::FlushBlock()
{
    if (m_plain.empty())
        return;
    if (ConvertShortBlock(m_plain))
    {
        m_substream.Write(m_plain);
        m_plain.clear();
        return;
    }
    m_plain.resize(m_plainSize);
    WriteBlock();
}

std::vector<std::byte> ZyBufferingStream::ReadBlock()
{
    std::vector<std::byte> coded(m_codedSize);
    coded.resize(m_substream.Read(coded));
    if (coded.size() < m_codedSize)
    {
        if (!coded.empty() && !ConvertShortBlock(coded))
            throw ZyException(ZyTranslate("Could not read required data from stream."), ZyErrorCode::Data);
        return coded;
    }
    std::vector<std::byte> plain(m_plainSize);
    DecodeBlock(coded, plain);
    return plain;
}
