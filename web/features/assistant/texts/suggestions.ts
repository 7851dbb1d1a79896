import { lang } from '#core/language.ts';

type Prompt = [english: string, swahili: string];

const CUSTOMERS: Prompt = ['List my customers', 'Orodhesha wateja wangu'];
const SUPPLIERS: Prompt = ['List my suppliers', 'Orodhesha wasambazaji wangu'];
const ITEMS: Prompt = ['List my items', 'Orodhesha bidhaa zangu'];
const EXPORT_ITEMS: Prompt = ['Export my items', 'Pakua bidhaa zangu'];
const INVOICES: Prompt = ['List my invoices', 'Orodhesha ankara zangu'];
const EMPLOYEES: Prompt = ['List our employees', 'Orodhesha wafanyakazi wote'];
const PROFIT: Prompt = ['Summarize my P&L for this month', 'Nipe muhtasari wa faida na hasara ya mwezi huu'];
const OVERDUE: Prompt = ['Show my top 5 overdue customers', 'Onyesha wateja 5 waliochelewa zaidi kulipa'];
const RECEIVABLES: Prompt = ['What is my accounts receivable balance?', 'Wateja wanadaiwa kiasi gani?'];
const TAXES: Prompt = ['What do we owe TRA?', 'Tunadaiwa kodi kiasi gani?'];
const THIS_PAGE: Prompt = ['What can I do on this page?', 'Naweza kufanya nini kwenye ukurasa huu?'];

const GENERAL = [PROFIT, OVERDUE, ['Go to inventory', 'Nenda kwenye inventory']] satisfies Prompt[];

const SUGGESTIONS: Partial<Record<string, Prompt[]>> = {
  accounting: [OVERDUE, PROFIT, CUSTOMERS, ['Open the new invoice form', 'Fungua ankara']],
  'ai-cpa': [PROFIT, RECEIVABLES, TAXES],
  reporting: [PROFIT, RECEIVABLES, ['Export my invoices', 'Pakua ankara zangu']],
  payments: [OVERDUE, RECEIVABLES, INVOICES],
  'tra-vfd': [TAXES, INVOICES],
  inventory: [ITEMS, EXPORT_ITEMS, SUPPLIERS],
  pos: [ITEMS, PROFIT, CUSTOMERS],
  procurement: [SUPPLIERS, ITEMS, ['Export my suppliers', 'Pakua wasambazaji wangu']],
  'hr-payroll': [EMPLOYEES, ['Export our employees', 'Pakua wafanyakazi wote'], ['Open leave', 'Fungua likizo']],
  teamwork: [EMPLOYEES, ['Open new chat', 'Fungua gumzo jipya']],
  crm: [CUSTOMERS, OVERDUE],
  messaging: [CUSTOMERS, OVERDUE],
  ecommerce: [ITEMS, EXPORT_ITEMS, CUSTOMERS],
  manufacturing: [ITEMS, SUPPLIERS, PROFIT],
  microfinance: [['Open loans', 'Fungua mikopo'], PROFIT],
};

const BULK_SMS: Prompt[] = [
  ['List my Bulk SMS groups', 'Orodhesha makundi ya Bulk SMS'],
  ['Show contacts in a group', 'Onyesha anwani za kundi'],
  ['Import these names and numbers into a group', 'Ingiza majina na namba hizi kwenye kundi'],
  ['Draft an SMS to one number per person', 'Andaa SMS kwa namba moja kwa kila mtu'],
];

export function getModuleSuggestions(module: string, path: string): string[] {
  const isBulkSms = module === 'solvane' && /\/solvane\/sms(\/|$)/.test(path);
  const prompts = isBulkSms ? BULK_SMS : [THIS_PAGE, ...(SUGGESTIONS[module] ?? GENERAL)];
  return prompts.map((prompt) => lang(...prompt));
}

/** Offered under an answer that ends in a question which yes or no can settle. */
export function quickRepliesTo(answer: string): string[] {
  const asksYesOrNo = /(^|[.!?\n]\s*)(shall|should|would|do|does|can|may|is|are|je)\b[^.!?\n]*\?$/i.test(answer);
  return asksYesOrNo ? [lang('Yes, go ahead', 'Ndiyo, endelea'), lang('No, thanks', 'Hapana, asante')] : [];
}
