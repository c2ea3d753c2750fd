#include "core/text/ZyEnumNames.h"

#include "core/text/ZyNameComparison.h"

#include <algorithm>

int ZyEnumNames::GetCount() const { return 1 + static_cast<int>(std::ranges::count(m_names, u'|')); }

namespace
{
std::u16string_view TakeName(std::u16string_view& names)
{
    const auto name = names.substr(0, names.find(u'|'));
    names.remove_prefix(std::min(name.size() + 1, names.size()));
    return name;
}
} // namespace

ZyString ZyEnumNames::GetName(int value) const
{
    if (value < 0)
        return {};
    std::u16string_view names = m_names;
    while (value-- > 0)
        TakeName(names);
    return TakeName(names);
}

std::optional<int> ZyEnumNames::Find(std::u16string_view name) const
{
    std::u16string_view names = m_names;
    for (int value = 0; !names.empty(); ++value)
        if (AreNamesEqual(TakeName(names), name))
            return value;
    return std::nullopt;
}

// clang-format off
constinit const ZyEnumNames ZyEnumNames::alignment(
    u"center,center|left,center|right,center|yyy|center,top|left,top|right,top|xxx|center,bottom|left,bottom|"
    u"right,bottom");
constinit const ZyEnumNames ZyEnumNames::bitmapFill(
    u"Stretch|HPattern|VPattern|Pattern");
constinit const ZyEnumNames ZyEnumNames::captionType(
    u"none|small|normal|large");
constinit const ZyEnumNames ZyEnumNames::channelMode(
    u"Left + Right|Left|Right|Mono|Stereo|Mono + Stereo|Left + Right (neg)|Surround");
constinit const ZyEnumNames ZyEnumNames::checkBoxState(
    u"off|on|grayed");
constinit const ZyEnumNames ZyEnumNames::colorOp(
    u"None|Alphablend|Modulate|Copy|Overlay|Color|Invert|Add|Subtract|Lighten|Darken|Difference|IncContrast|"
    u"DecContrast|LightenByContrast|DarkenByContrast|AddAndOverflow");
constinit const ZyEnumNames ZyEnumNames::controlType(
    u"empty|nobackground|window|panel|control|static|button|captionbutton|checkbox|tracker|rotator|knob|"
    u"hscrollbar|vscrollbar|edit|switcher|progressbar|listbox|treecontrol|tabset|menu|menubar");
constinit const ZyEnumNames ZyEnumNames::country(
    u"Default|Afghanistan|Albania|Algeria|AmericanSamoa|Andorra|Angola|Anguilla|Antarctica|AntiguaAndBarbuda|"
    u"Argentina|Armenia|Aruba|Australia|Austria|Azerbaijan|Bahamas|Bahrain|Bangladesh|Barbados|Belarus|Belgium|"
    u"Belize|Benin|Bermuda|Bhutan|Bolivia|BosniaAndHerzegowina|Botswana|BouvetIsland|Brazil|"
    u"BritishIndianOceanTerritory|BruneiDarussalam|Bulgaria|BurkinaFaso|Burundi|Cambodia|Cameroon|Canada|"
    u"CapeVerde|CaymanIslands|CentralAfricanRepublic|Chad|Chile|China|ChristmasIsland|CocosIslands|Colombia|"
    u"Comoros|DemocraticRepublicOfCongo|PeoplesRepublicOfCongo|CookIslands|CostaRica|IvoryCoast|Croatia|Cuba|"
    u"Cyprus|CzechRepublic|Denmark|Djibouti|Dominica|DominicanRepublic|EastTimor|Ecuador|Egypt|ElSalvador|"
    u"EquatorialGuinea|Eritrea|Estonia|Ethiopia|FalklandIslands|FaroeIslands|Fiji|Finland|France|"
    u"MetropolitanFrance|FrenchGuiana|FrenchPolynesia|FrenchSouthernTerritories|Gabon|Gambia|Georgia|Germany|"
    u"Ghana|Gibraltar|Greece|Greenland|Grenada|Guadeloupe|Guam|Guatemala|Guinea|GuineaBissau|Guyana|Haiti|"
    u"HeardAndMcDonaldIslands|Honduras|HongKong|Hungary|Iceland|India|Indonesia|Iran|Iraq|Ireland|Israel|Italy|"
    u"Jamaica|Japan|Jordan|Kazakhstan|Kenya|Kiribati|DemocraticRepublicOfKorea|RepublicOfKorea|Kuwait|Kyrgyzstan|"
    u"Lao|Latvia|Lebanon|Lesotho|Liberia|LibyanArabJamahiriya|Liechtenstein|Lithuania|Luxembourg|Macau|Macedonia|"
    u"Madagascar|Malawi|Malaysia|Maldives|Mali|Malta|MarshallIslands|Martinique|Mauritania|Mauritius|Mayotte|"
    u"Mexico|Micronesia|Moldova|Monaco|Mongolia|Montserrat|Morocco|Mozambique|Myanmar|Namibia|Nauru|Nepal|"
    u"Netherlands|NetherlandsAntilles|NewCaledonia|NewZealand|Nicaragua|Niger|Nigeria|Niue|NorfolkIsland|"
    u"NorthernMarianaIslands|Norway|Oman|Pakistan|Palau|PalestinianTerritory|Panama|PapuaNewGuinea|Paraguay|Peru|"
    u"Philippines|Pitcairn|Poland|Portugal|PuertoRico|Qatar|Reunion|Romania|RussianFederation|Rwanda|"
    u"SaintKittsAndNevis|StLucia|StVincentAndTheGrenadines|Samoa|SanMarino|SaoTomeAndPrincipe|SaudiArabia|Senegal|"
    u"Seychelles|SierraLeone|Singapore|Slovakia|Slovenia|SolomonIslands|Somalia|SouthAfrica|"
    u"SouthGeorgiaAndTheSouthSandwichIslands|Spain|SriLanka|StHelena|StPierreAndMiquelon|Sudan|Suriname|"
    u"SvalbardAndJanMayenIslands|Swaziland|Sweden|Switzerland|SyrianArabRepublic|Taiwan|Tajikistan|Tanzania|"
    u"Thailand|Togo|Tokelau|Tonga|TrinidadAndTobago|Tunisia|Turkey|Turkmenistan|TurksAndCaicosIslands|Tuvalu|"
    u"Uganda|Ukraine|UnitedArabEmirates|UnitedKingdom|UnitedStates|UnitedStatesMinorOutlyingIslands|Uruguay|"
    u"Uzbekistan|Vanuatu|VaticanCityState|Venezuela|VietNam|BritishVirginIslands|USVirginIslands|"
    u"WallisAndFutunaIslands|WesternSahara|Yemen|Yugoslavia|Zambia|Zimbabwe");
constinit const ZyEnumNames ZyEnumNames::editorMode(
    u"Sliders|Knobs|Buttons");
constinit const ZyEnumNames ZyEnumNames::envelopeSegment(
    u"Mode 1|Mode 2|Mode 3|Free 1|Double 1|Smooth 1|Smooth 2|Stairs|Pulses|Saw|Triangles|Sines");
constinit const ZyEnumNames ZyEnumNames::envelopeSmoothing(
    u"Mode 1|Mode 2");
constinit const ZyEnumNames ZyEnumNames::horizontalObjectLayout(
    u"Left|Center|Right");
constinit const ZyEnumNames ZyEnumNames::language(
    u"Default|C|Abkhazian|Afan|Afar|Afrikaans|Albanian|Amharic|Arabic|Armenian|Assamese|Aymara|Azerbaijani|"
    u"Bashkir|Basque|Bengali|Bhutani|Bihari|Bislama|Breton|Bulgarian|Burmese|Byelorussian|Cambodian|Catalan|"
    u"Chinese|Corsican|Croatian|Czech|Danish|Dutch|English|Esperanto|Estonian|Faroese|Fiji|Finnish|French|Frisian|"
    u"Gaelic|Galician|Georgian|German|Greek|Greenlandic|Guarani|Gujarati|Hausa|Hebrew|Hindi|Hungarian|Icelandic|"
    u"Indonesian|Interlingua|Interlingue|Inuktitut|Inupiak|Irish|Italian|Japanese|Javanese|Kannada|Kashmiri|"
    u"Kazakh|Kinyarwanda|Kirghiz|Korean|Kurdish|Kurundi|Laothian|Latin|Latvian|Lingala|Lithuanian|Macedonian|"
    u"Malagasy|Malay|Malayalam|Maltese|Maori|Marathi|Moldavian|Mongolian|Nauru|Nepali|Norwegian|Occitan|Oriya|"
    u"Pashto|Persian|Polish|Portuguese|Punjabi|Quechua|RhaetoRomance|Romanian|Russian|Samoan|Sangho|Sanskrit|"
    u"Serbian|SerboCroatian|Sesotho|Setswana|Shona|Sindhi|Singhalese|Siswati|Slovak|Slovenian|Somali|Spanish|"
    u"Sundanese|Swahili|Swedish|Tagalog|Tajik|Tamil|Tatar|Telugu|Thai|Tibetan|Tigrinya|Tonga|Tsonga|Turkish|"
    u"Turkmen|Twi|Uigur|Ukrainian|Urdu|Uzbek|Vietnamese|Volapuk|Welsh|Wolof|Xhosa|Yiddish|Yoruba|Zhuang|Zulu|"
    u"Nynorsk");
constinit const ZyEnumNames ZyEnumNames::layoutCorner(
    u"corner0|corner1|corner2|corner3|left|top|right|bottom");
constinit const ZyEnumNames ZyEnumNames::modalValue(
    u"none|ok|cancel|yes|no");
constinit const ZyEnumNames ZyEnumNames::noteControllerMode(
    u"Linear|Logarithmic|On/Off|On/Off (all octaves)|Switch|Switch (all octaves)");
constinit const ZyEnumNames ZyEnumNames::noteName(
    u"C|C#|D|D#|E|F|F#|G|G#|A|A#|B");
constinit const ZyEnumNames ZyEnumNames::rangeMode(
    u"Up and down|Full range|Up only|Down only|Interval");
constinit const ZyEnumNames ZyEnumNames::signalGeneratorMode(
    u"Normal|Harmonics");
constinit const ZyEnumNames ZyEnumNames::signalGeneratorShape(
    u"Exponencial|Triangle|Sine power 8|Sine power 4|Sine square|Sine|Harmonics|More harmonics|Disharmonics|"
    u"Sine square root|Sine 4-root|Rectangle|Saw|Full saw|Noise|Mess");
constinit const ZyEnumNames ZyEnumNames::stdBitmap(
    u"yes|no|notice|question|exclamation");
constinit const ZyEnumNames ZyEnumNames::stdColor(
    u"text|shape|highlight|light|dark|red|green|blue");
constinit const ZyEnumNames ZyEnumNames::stdCursor(
    u"arrow|wait|cross|ibeam|link|no|pen|eraser|selection|move|size|arrowud|arrowlr|hollow");
constinit const ZyEnumNames ZyEnumNames::stdFont(
    u"normal|bold|italic|small|large1|large2|large3|large4");
constinit const ZyEnumNames ZyEnumNames::stdIcon(
    u"left|right|up|down|add|delete|moveup|movedown|duplicate|report|list|eye|plus|minus|mul|div|close|maximize|"
    u"unmaximize|minimize|help|collapse|load|save|saveas|deletefile|directory|directoryup|cancel|ok|default|"
    u"enable|pencil|selector|eraser|arrow|clipboardcopy|clipboardpaste|process|play|pause|zoomin|zoomout|"
    u"zoomdefault|bullet1|bullet2|bullet3|checkboxoff|checkboxon|checkboxgrayed|www|mail|phone");
constinit const ZyEnumNames ZyEnumNames::styleMetric(
    u"deflayoutspace|scrollerlayoutspace|xspaceinzycontent|yspaceinzycontent|xborderinzycontent|"
    u"yborderinzycontent|defaultlistboxitemheight|listboxitemcheckboxsize|defaulttreeitemheight|"
    u"treeitemcheckboxsize|alphaenabled|alphadisabled|tabsetleftsize|tabsetrightsize|tabsetoverlapsize|"
    u"menubarleftsize|menubarrightsize|menubaroverlapsize|checkboxiconsize|maxstdiconsizex|maxstdiconsizey|"
    u"maxstdbitmapsizex|maxstdbitmapsizey|hsplittersize|vsplittersize|windowbordersizex|windowbordersizey");
constinit const ZyEnumNames ZyEnumNames::threadPriority(
    u"Idle|Lowest|Low|Normal|High|Highest|Critical");
constinit const ZyEnumNames ZyEnumNames::verticalObjectLayout(
    u"Top|Center|Bottom");
// clang-format on
