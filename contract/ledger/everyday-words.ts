/**
 * What people type for the standard accounts, by the English name under which these are stored. Words in quotes mean it
 * only together: a new bus is bought, and a bus is a fare.
 */
export const EVERYDAY_WORDS: Readonly<Partial<Record<string, string>>> = {
  'Cost of Goods Sold': 'stock purchases medicine, mzigo manunuzi dawa',
  'Freight and Clearing': 'shipping customs port, meli bandari forodha mizigo kupakia kushusha',
  'Project Materials':
    'cement sand gravel bricks blocks timber steel building, saruji mchanga kokoto tofali matofali mbao nondo ujenzi',
  'Salaries and Wages':
    'salary pay casual labourers day labourers day workers site workers mason helper, msaidizi mshahara kibarua vibarua posho',
  Rent: 'office shop house, kodi ya nyumba, kodi ya fremu, kodi ya duka, kodi ya ofisi, kodi ya ghala',
  'Electricity and Water': 'power token gas charcoal, luku tanesco dawasa gesi mkaa',
  'Repairs and Maintenance': 'spare parts technician, fundi vipuri kutengeneza',
  'Security and Cleaning': 'guard soap rubbish, mlinzi walinzi sabuni taka',
  'Marketing and Advertising': 'advert poster flyers, tangazo bango vipeperushi',
  'Professional Fees': 'lawyer accountant auditor, mwanasheria wakili mhasibu mkaguzi',
  'Bank Charges': 'mobile money fees, makato tozo',
  'General Expenses':
    'food lunch tea gift donation fine other, chakula chai zawadi mchango msaada sadaka faini mengineyo',
  'Transport and Fuel':
    'fare taxi bus travel petrol diesel, nauli bodaboda bajaji pikipiki daladala safari petroli dizeli',
  'Telephone and Internet': 'airtime data bundle voucher, vocha bando muda wa maongezi',
  'Office Supplies': 'stationery paper pens printing photocopy packaging, karatasi kalamu daftari fotokopi vifungashio',
  'Licences and Levies': 'permit business licence, kibali ada',
  'Accrued Expenses': 'NHIF HESLB',
  'Withholding Tax Payable': 'WHT',
  'Staff Advances':
    'ADVANCE ADVANSI IMPREST MASURUFU staff loan employee loan mkopo wa mfanyakazi mkopo wa wafanyakazi',
  'Motor Vehicles': 'vehicle motor vehicle new vehicle gari jipya “new bus” “new car” “basi jipya”',
  'Short-term Loans': 'loan repayment rejesho la mkopo',
  "Owner's Drawings": 'personal expenses matumizi binafsi',
};
