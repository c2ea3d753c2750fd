#pragma once

#include "core/text/ZyEnumNames.h"

// What the values of the types "language" and "country" choose from.

inline constexpr ZyEnumNames zyLanguageNames(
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

inline constexpr ZyEnumNames zyCountryNames(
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
