import { isServerKey, type ManufacturingAction, plainNumber, plainText } from '#contract/manufacturing/action.ts';
import { twinsOf } from '#contract/manufacturing/trade-lines.ts';
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Option } from '#ui/form/options/options.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { recoveryBases, saleChannels, settlementTypes, supplierClasses, testResults } from '../coffee/frame/terms.ts';
import { fuelEntries, isDetailKey, passTypes, runStages, swahiliOf } from '../crushing/frame/terms.ts';
import { orderStatuses, qualityResults } from '../factory/orders/order-terms.ts';
import { paymentMethods } from '../forms/payment-methods.ts';
import { severities } from '../maintenance/tickets.ts';

/** The Swahili of the details' keys, beside those of the quarry. */
const SWAHILI = new Map(
  Object.entries({
    Acknowledged: 'Imepokelewa',
    'Actual kg': 'Kilo zilizopimwa',
    'Actual qty': 'Kiasi halisi',
    'Advance deducted (TZS)': 'Mkopo uliokatwa (TZS)',
    Advice: 'Ushauri',
    'Agreed price per kg (TZS)': 'Bei iliyokubaliwa kwa kilo (TZS)',
    'Area (acres)': 'Ukubwa (ekari)',
    'Bag count': 'Idadi ya magunia',
    'Bag standard': 'Kiwango cha gunia',
    'Bag type': 'Aina ya gunia',
    Batch: 'Kundi',
    Buyer: 'Mnunuzi',
    'Buyer costs (TZS)': 'Gharama za mnunuzi (TZS)',
    'Buyer margin (TZS)': 'Faida ya mnunuzi (TZS)',
    Change: 'Badiliko',
    Channel: 'Njia ya mauzo',
    'Checked qty': 'Kiasi kilichokaguliwa',
    'Cherry input kg': 'Kilo za cherry zilizoingia',
    'Cherry kg': 'Kilo za cherry',
    'Container no': 'Namba ya kontena',
    'Contract ref': 'Mkataba',
    'Contract value (TZS)': 'Thamani ya mkataba (TZS)',
    'Cost price': 'Gharama',
    'Crop type': 'Aina ya zao',
    Cupper: 'Mwonjaji',
    Currency: 'Sarafu',
    Date: 'Tarehe',
    'Day number': 'Siku ya',
    Days: 'Siku',
    'Declared kg': 'Kilo zilizotajwa',
    'Deduction %': 'Makato %',
    'Defect count': 'Idadi ya kasoro',
    'Downtime hours': 'Saa za kusimama',
    'Driver name': 'Dereva',
    'Dry weight kg': 'Uzito ikiwa kavu',
    'Drying method': 'Njia ya kukausha',
    'Due date': 'Tarehe ya mwisho',
    'Estimated output kg': 'Makadirio ya kilo',
    'Exchange rate': 'Kiwango cha kubadilisha',
    'Expected outturn %': 'Outturn inayotarajiwa %',
    'Expected yield (kg)': 'Mavuno yanayotarajiwa (kg)',
    'Expected yield per acre (kg)': 'Mavuno kwa ekari (kg)',
    'Expense type': 'Aina ya matumizi',
    Farmer: 'Mkulima',
    'Farmer name': 'Jina la mkulima',
    'Fermentation hours': 'Saa za kuvundika',
    Findings: 'Yaliyoonekana',
    'Flavour notes': 'Maelezo ya ladha',
    'Given as': 'Kilichotolewa',
    Grade: 'Daraja',
    'Grade kg': 'Kilo za daraja',
    'Green bean kg out': 'Punje zilizotoka (kg)',
    'Green kg in': 'Kilo za punje zilizoingia',
    Grind: 'Usagaji',
    'Gross kg': 'Kilo za jumla',
    'Ground kg out': 'Kilo za unga',
    'Handed to': 'Aliyekabidhiwa',
    'Held at': 'Ilipozuiwa',
    Inspector: 'Mkaguzi',
    'Intake moisture %': 'Unyevu wakati wa kupokea %',
    Issue: 'Tatizo',
    Kg: 'Kilo',
    'Kg sold': 'Kilo zilizouzwa',
    Line: 'Laini',
    Material: 'Malighafi',
    Method: 'Njia',
    'Moisture %': 'Unyevu %',
    'Moisture % after': 'Unyevu % baada',
    'Moisture % at intake': 'Unyevu % wakati wa kuingiza',
    'Moisture % before': 'Unyevu % kabla',
    'National ID': 'Namba ya NIDA',
    'Needed by': 'Inahitajika kufikia',
    'Net kg': 'Kilo halisi',
    'New status': 'Hali mpya',
    Notes: 'Maelezo',
    Officer: 'Afisa',
    'Ordered kg': 'Kilo zilizoagizwa',
    Origin: 'Inakotoka',
    Outcome: 'Matokeo',
    'Paid to': 'Aliyelipwa',
    'Parchment kg': 'Kilo za parchment',
    'Parchment kg in': 'Parchment iliyoingia (kg)',
    'Parchment kg out': 'Parchment iliyotoka (kg)',
    'Payment method': 'Njia ya kulipa',
    'Permit ref': 'Namba ya kibali',
    Phone: 'Simu',
    'Planned qty': 'Kiasi kilichopangwa',
    Plot: 'Shamba',
    'Price per kg (TZS)': 'Bei kwa kilo (TZS)',
    'Product form': 'Hali ya kahawa',
    'Production order': 'Oda ya uzalishaji',
    'Pulped kg': 'Kilo zilizomenywa',
    Quantity: 'Idadi',
    Reason: 'Sababu',
    'Recovery basis': 'Namna ya kurejesha',
    'Release ref': 'Oda ya kutoa',
    'Released kg': 'Kilo zilizotolewa',
    Remarks: 'Maelezo',
    'Required date': 'Inahitajika tarehe',
    Result: 'Matokeo',
    'Roast level': 'Kiwango cha kuchoma',
    'Roasted kg in': 'Kilo zilizochomwa zilizoingia',
    'Roasted kg out': 'Kilo zilizochomwa',
    'Sale revenue (TZS)': 'Mapato ya mauzo (TZS)',
    Score: 'Alama',
    Season: 'Msimu',
    'Settled kg': 'Kilo zilizolipwa',
    'Settlement type': 'Aina ya malipo',
    Severity: 'Ukubwa',
    Shift: 'Zamu',
    'Storage location': 'Mahali pa kuhifadhi',
    Supplier: 'Msambazaji',
    'Supplier class': 'Aina ya msambazaji',
    'Tare %': 'Uzito wa magunia %',
    'Tare kg': 'Kilo za magunia',
    Technician: 'Fundi',
    'Tested by': 'Aliyepima',
    'Total cost': 'Jumla ya gharama',
    Unit: 'Kipimo',
    'Unit cost (TZS)': 'Gharama ya kimoja (TZS)',
    'Unit price': 'Bei ya kimoja',
    'Variance reason': 'Sababu ya tofauti',
    'Vehicle reg': 'Namba ya gari',
    Vendor: 'Muuzaji',
    Village: 'Kijiji',
    'Weighed kg': 'Kilo zilizopimwa',
    'Weight loss kg': 'Kilo zilizopungua',
    'Work done': 'Kazi iliyofanyika',
    category: 'Kundi',
    comboItems: 'Vilivyomo',
    description: 'Maelezo',
    imageUrl: 'Picha',
    isCombo: 'Mchanganyiko',
    itemType: 'Aina',
    items: 'Vitu',
    name: 'Jina',
  }),
);

/** The details whose keys are not in English, or are not words. */
const ENGLISH = new Map(
  Object.entries({
    'Bei (TZS)': 'Price (TZS)',
    category: 'Category',
    comboItems: 'In this combo',
    description: 'Description',
    imageUrl: 'Picture',
    isCombo: 'Combo',
    itemType: 'Type',
    items: 'Items',
    name: 'Name',
  }),
);

/** A detail's key in the reader's language. */
export const detailLabel = (key: string) =>
  lang(ENGLISH.get(key) ?? key, isDetailKey(key) ? swahiliOf(key) : (SWAHILI.get(key) ?? key));

export interface NamedDetail {
  key: string;
  /** Other keys that hold the same value. */
  twins: string[];
  label: string;
  value: unknown;
}

/** Holds a key that tells a reader nothing. The place or the movement is named beside it. */
const NAMELESS_KEY = /(Movement|[Ll]ocation) ID$/;

/** Each value once, in the order in which they were stored, without the server's own. */
export function namedDetails({ actionType, details }: Pick<ManufacturingAction, 'actionType' | 'details'>) {
  return Object.entries(details).flatMap(([key, value]): NamedDetail[] => {
    const [first, ...twins] = twinsOf(actionType, key).filter((twin) => twin in details);
    if (isServerKey(key) || NAMELESS_KEY.test(key) || key !== first) return [];
    return [{ key, twins, label: twins[0] ? lang(twins[0], key) : detailLabel(key), value }];
  });
}

/** Their digits name something and count nothing, so a leading zero matters. */
const NAMING_KEY = /\b(phone|simu|mobile|ref|reference|no|number|id|tin|code|ticket|account|batch|licence)\b/i;

/** A year has four digits and no comma. */
const LEAST_GROUPED = 10_000;

export const isFigure = (key: string, value: unknown) =>
  /^-?(0|[1-9]\d*)(\.\d+)?$/.test(plainText(value)) && !NAMING_KEY.test(key);

/** The words of the details that hold a choice. */
const CHOICES = new Map<string, { label: (value: string) => string; options?: () => Option[] }>(
  Object.entries({
    Change: vocabulary({ Edit: ['Edit', 'Marekebisho'], Cancel: ['Cancel', 'Kufuta'] }),
    Channel: saleChannels,
    'Entry type': fuelEntries,
    'Pass type': passTypes,
    'New status': { label: (value: string) => orderStatuses.label(value.replace(' ', '_')) },
    'Njia ya kulipa': paymentMethods,
    'Crop type': { label: capitalise },
    'Payment method': paymentMethods,
    'Recovery basis': recoveryBases,
    Result: { label: (value: string) => (value === 'fail' ? testResults : qualityResults).label(value) },
    'Settlement type': settlementTypes,
    'Supplier class': { label: (value: string) => capitalise(supplierClasses.label(value)) },
    Severity: severities,
    Stage: runStages,
  }),
);

/** What a detail may hold instead, or nothing for one that is free text. */
export function choicesFor(key: string, stored: unknown): Option[] | undefined {
  const options = CHOICES.get(key)?.options?.();
  return options?.some(({ value }) => value === stored) ? options : undefined;
}

/** A figure, a day or a choice as people write it, any other text as it is. */
export function shownText(key: string, value: unknown): string {
  const text = plainText(value);
  const choice = text && CHOICES.get(key)?.label(text);
  if (choice) return choice;
  const figure = isFigure(key, value) ? (plainNumber(value) ?? 0) : 0;
  if (Math.abs(figure) >= LEAST_GROUPED) return formatQuantity(figure);
  return /^\d{4}-\d\d-\d\d$/.test(text) ? formatCalendarDate(text) : text;
}
