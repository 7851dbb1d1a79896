/** What people type for the standard accounts, by the English name under which these are stored. */
export const EVERYDAY_WORDS: Readonly<Partial<Record<string, string>>> = {
  'Freight and Clearing': 'shipping customs port, meli bandari forodha mizigo',
  'Salaries and Wages': 'salary pay casual labour, mshahara kibarua vibarua posho',
  Rent: 'office shop house, ofisi fremu nyumba',
  'Electricity and Water': 'power token luku tanesco dawasa',
  'Repairs and Maintenance': 'spare parts technician, fundi vipuri kutengeneza',
  'Security and Cleaning': 'guard soap rubbish, mlinzi walinzi sabuni taka',
  'Marketing and Advertising': 'advert poster flyers, tangazo bango vipeperushi',
  'Professional Fees': 'lawyer accountant auditor, mwanasheria wakili mhasibu mkaguzi',
  'Bank Charges': 'mobile money fees, makato tozo',
  'General Expenses': 'food lunch tea other, chakula chai mengineyo',
  'Transport and Fuel': 'fare taxi bus petrol diesel, nauli bodaboda daladala petroli dizeli',
  'Telephone and Internet': 'airtime bundle voucher, vocha bando muda wa maongezi',
  'Office Supplies': 'stationery paper pens printing, karatasi kalamu daftari',
  'Licences and Levies': 'permit business licence, kibali ada',
  'Accrued Expenses': 'NHIF HESLB',
  'Withholding Tax Payable': 'WHT',
};
