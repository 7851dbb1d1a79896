/** What a new company starts with, stored under the English name. The first digit of a code gives its category. */
export const STANDARD_CHART: Readonly<Record<string, readonly [english: string, swahili: string]>> = {
  1000: ['Cash on Hand', 'Fedha Taslimu Mkononi'],
  1100: ['Bank Account', 'Akaunti ya Benki'],
  1120: ['Mobile Money', 'Pesa kwa Simu'],
  1200: ['Accounts Receivable', 'Madeni ya Wateja'],
  1300: ['Inventory', 'Stoki'],
  1310: ['Stock in Transit', 'Stoki Iliyo Safarini'],
  1320: ['Work in Progress', 'Kazi Inayoendelea'],
  1400: ['Prepaid Expenses', 'Matumizi Yaliyolipiwa Kabla'],
  1410: ['Input VAT', 'VAT ya Manunuzi'],
  1420: ['Withholding Tax Credit', 'Kodi ya Zuio Tuliyokatwa'],
  1430: ['Advances to Suppliers', 'Malipo ya Awali kwa Wasambazaji'],
  1440: ['Staff Advances', 'Malipo ya Awali kwa Wafanyakazi'],
  1450: ['Loans to Clients', 'Mikopo kwa Wateja'],
  1500: ['Furniture and Equipment', 'Samani na Vifaa'],
  1510: ['Motor Vehicles', 'Magari'],
  1520: ['Land and Buildings', 'Ardhi na Majengo'],
  1600: ['Accumulated Depreciation', 'Uchakavu Uliolimbikizwa'],
  2000: ['Accounts Payable', 'Madeni ya Wasambazaji'],
  2010: ['Goods Received Not Invoiced', 'Bidhaa Zilizopokelewa Bila Bili'],
  2020: ['Accrued Expenses', 'Matumizi Yasiyolipwa Bado'],
  2030: ['Salaries Payable', 'Mishahara ya Kulipwa'],
  2100: ['VAT Payable', 'VAT ya Kulipwa'],
  2110: ['PAYE Payable', 'PAYE ya Kulipwa'],
  2120: ['Withholding Tax Payable', 'Kodi ya Zuio ya Kulipwa'],
  2130: ['NSSF and PSSSF Payable', 'NSSF na PSSSF za Kulipwa'],
  2140: ['SDL and WCF Payable', 'SDL na WCF za Kulipwa'],
  2150: ['Other Taxes Payable', 'Kodi Nyingine za Kulipwa'],
  2200: ['Short-term Loans', 'Mikopo ya Muda Mfupi'],
  2300: ['Customer Deposits', 'Amana za Wateja'],
  2350: ['Client Savings', 'Akiba za Wateja'],
  2500: ['Long-term Loans', 'Mikopo ya Muda Mrefu'],
  3000: ["Owner's Capital", 'Mtaji wa Mmiliki'],
  3010: ["Owner's Drawings", 'Fedha Alizochukua Mmiliki'],
  3050: ['Opening Balance Equity', 'Mtaji wa Salio la Kuanzia'],
  3100: ['Retained Earnings', 'Faida Iliyobakizwa'],
  4000: ['Sales Revenue', 'Mapato ya Mauzo'],
  4010: ['Service Revenue', 'Mapato ya Huduma'],
  4020: ['Other Income', 'Mapato Mengine'],
  4030: ['Interest Income', 'Mapato ya Riba'],
  4040: ['Foreign Exchange Gain', 'Faida ya Kubadilisha Fedha'],
  4050: ['Loan Fees', 'Ada za Mikopo'],
  4060: ['Loan Penalties', 'Faini za Mikopo'],
  4070: ['Written-off Loans Recovered', 'Mikopo Iliyofutwa na Kurejeshwa'],
  5000: ['Cost of Goods Sold', 'Gharama ya Bidhaa Zilizouzwa'],
  5100: ['Stock Losses and Adjustments', 'Upotevu na Marekebisho ya Stoki'],
  5200: ['Project Materials', 'Vifaa vya Miradi'],
  5300: ['Freight and Clearing', 'Usafirishaji na Ugomboaji'],
  6000: ['Salaries and Wages', 'Mishahara na Ujira'],
  6010: ['Employer Contributions', 'Michango ya Mwajiri'],
  6100: ['Rent', 'Kodi ya Pango'],
  6110: ['Electricity and Water', 'Umeme na Maji'],
  6120: ['Repairs and Maintenance', 'Ukarabati na Matengenezo'],
  6130: ['Security and Cleaning', 'Ulinzi na Usafi'],
  6200: ['Marketing and Advertising', 'Masoko na Matangazo'],
  6300: ['Professional Fees', 'Ada za Wataalamu'],
  6400: ['Insurance', 'Bima'],
  6500: ['Depreciation', 'Uchakavu'],
  6600: ['Bank Charges', 'Gharama za Benki'],
  6610: ['Interest Expense', 'Gharama za Riba'],
  6620: ['Foreign Exchange Loss', 'Hasara ya Kubadilisha Fedha'],
  6700: ['General Expenses', 'Matumizi ya Jumla'],
  6710: ['Transport and Fuel', 'Usafiri na Mafuta'],
  6720: ['Telephone and Internet', 'Simu na Intaneti'],
  6730: ['Office Supplies', 'Vifaa vya Ofisi'],
  6740: ['Licences and Levies', 'Leseni na Ushuru'],
  6750: ['Bad Debts', 'Madeni Yasiyolipika'],
};

/** An account that a clearing agent opens: duty and fees that the client pays back. */
export const PAID_FOR_CLIENTS = 'Paid for Clients';

/** What a single branch's balance sheet calls the account of goods on their way. */
export const BETWEEN_BRANCHES = 'Owed between Branches';

/**
 * Built once, when the module loads, from the chart's pairs and then the names below. The codes
 * are dropped, so an account is translated by its stored name alone: `Sales Revenue` gives `Mapato
 * ya Mauzo` whatever its code is. A Map keeps the last value of a repeated key, so a name below
 * that is also in the chart would win over the chart's. The English side must match the stored
 * text letter for letter. If it is changed in the chart, accounts already stored under the former
 * name lose their translation and show in English, unless that name is also kept here.
 */
const SWAHILI_NAMES = new Map([
  ...Object.values(STANDARD_CHART),
  // The accounts that a law firm opens for its clients' money.
  ['Client Trust Bank Account', 'Benki ya Amana za Wateja'],
  ['Client Trust Funds Held', 'Fedha za Amana za Wateja'],
  [PAID_FOR_CLIENTS, 'Malipo kwa Niaba ya Wateja'],
  [BETWEEN_BRANCHES, 'Madeni kati ya Matawi'],
  // The lines that a statement adds to the accounts.
  ['Earnings to Date', 'Faida Hadi Sasa'],
  ['Net profit', 'Faida Halisi'],
  ['Received from customers', 'Fedha kutoka kwa Wateja'],
  ['Paid to customers', 'Malipo kwa Wateja'],
  ['Paid to suppliers, staff and for expenses', 'Malipo ya Wasambazaji, Wafanyakazi na Matumizi'],
  ['Other receipts', 'Fedha Nyingine Zilizopokelewa'],
  ['Taxes paid', 'Kodi Zilizolipwa'],
  ['Taxes refunded', 'Kodi Zilizorudishwa'],
]);

/** For showing only. An account that the company added or renamed keeps the name that it was given. */
export function swahiliAccountName(stored: string): string {
  // The match is exact: `sales revenue` in small letters, or with a space at its end, comes back
  // as it is. A miss is not an error, so the caller gets a label even for a name that is unknown
  // here: `Tailoring` stays `Tailoring`, though its account may have the standard code 4010. An
  // account that the company added under a standard name is translated like the standard one.
  // Don't save the result as the account's name: the keys are the English names, so a page in
  // English would then show the Swahili text, having no way back from it.
  return SWAHILI_NAMES.get(stored) ?? stored;
}
