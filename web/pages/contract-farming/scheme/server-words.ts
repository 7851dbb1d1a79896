import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';

const SWAHILI = new Map(
  Object.entries({
    'Active Farmers': 'Wakulima Hai',
    'Active Contracts': 'Mikataba Hai',
    'Visits Due Today': 'Ziara za Leo',
    'Open Issues': 'Matatizo Yaliyopo',
    'Expected Harvest This Week': 'Mavuno ya Wiki Hii',
    'Harvest Accepted': 'Mavuno Yaliyokubaliwa',
    'Inputs Issued': 'Pembejeo Zilizotolewa',
    'Recovery Exposure': 'Pembejeo za Kukatwa',
    'Inputs not yet recovered': 'Pembejeo ambazo hazijakatwa',
    'Payments Waiting': 'Malipo Yanayosubiri',
    'Net Payable': 'Kiasi Halisi',
    'Needs Attention': 'Yanayohitaji Hatua',
    'Next Harvests': 'Mavuno Yajayo',
    'Contracts by Crop': 'Mikataba kwa Zao',
    'Farmers by Region': 'Wakulima kwa Mkoa',
    'Contracted Plots': 'Vitalu vya Mkataba',
    'Still to Recover': 'Bado Kukatwa',
    'Follow-ups': 'Ufuatiliaji',
    'Crop Stages': 'Hatua za Mazao',
    'Latest Advice': 'Ushauri wa Karibuni',
    'Harvest by Grade': 'Mavuno kwa Daraja',
    'Resolve dispute': 'Tatua mgogoro',
    'Grade intake': 'Panga daraja',
    'Review settlement': 'Kagua malipo',
    'Record visit': 'Rekodi ziara',
    Due: 'Tarehe',
    Farmer: 'Mkulima',
    Farmers: 'Wakulima',
    Crop: 'Zao',
    Contracts: 'Mikataba',
    Contracted: 'Ya mkataba',
    'Still expected': 'Yanatarajiwa',
    Value: 'Thamani',
    Region: 'Mkoa',
    'KYC complete': 'KYC imekamilika',
    Plot: 'Kitalu',
    Inputs: 'Pembejeo',
    Grade: 'Daraja',
    Accepted: 'Yaliyokubaliwa',
    Rejected: 'Yaliyokataliwa',
    Overdue: 'Zimechelewa',
    Today: 'Leo',
    Upcoming: 'Zijazo',
    Agreement: 'Mkataba',
    Visit: 'Ziara',
    'Harvest delivery': 'Mavuno yaliyoletwa',
    'Inventory lot': 'Stoki',
    Settlement: 'Hesabu ya malipo',
    Payment: 'Malipo',
    'No record yet': 'Bado hakuna rekodi',
  }),
);

/** The server words its replies in English. The headings that are known here follow the language; the rest stay. */
export const serverWords = (text = '') => lang(text, SWAHILI.get(text) ?? text);

/** "Kibaigwa north · 2026-12-27" shows its day as every other day is shown. */
export const withDays = (text = '') => text.replaceAll(/\b\d{4}-\d\d-\d\d\b/g, (day) => formatCalendarDate(day));
