/*
 * Fixes the ids and two-language names of the crushing tabs, setup sections and reports. The
 * navigation, the permission checks and the reports look things up by the keys, while the words
 * are only shown. Wording can therefore change freely, but a key must change together with its
 * users.
 */
import type { ReportKey } from '#contract/manufacturing/crushing/roles.ts';
import type { Words } from '#contract/wording.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Put before a report key to form a section id, as in crushreport:stock-position.
 */
export const REPORT_PREFIX = 'crushreport:';
export const SETUP_PREFIX = 'crushsetup:';
/**
 * Passed as a flow to the role button. The mode's refusalOf makes an exception for it, because it
 * is not a recording stage.
 */
export const ROLE_SWITCH = 'crushing-role-switch';

export const tabs = vocabulary({
  'crushing-quarry': ['Quarry', 'Machimbo'],
  'crushing-plant': ['Plant & Stock', 'Kiwanda na Stoki'],
  'crushing-weighbridge': ['Weighbridge', 'Mzani'],
  'crushing-gate': ['Gate & Delivery', 'Geti na Usafirishaji'],
  'crushing-equipment': ['Equipment & Fuel', 'Mitambo na Mafuta'],
  costing: ['Costing', 'Gharama'],
  'crushing-reports': ['Reports', 'Ripoti'],
  'crushing-setup': ['Setup', 'Usanidi'],
});

/**
 * The setup screen's child sections are built from these in turn, and each key also needs an icon
 * in SETUP_ICONS.
 */
export const setupSections = vocabulary({
  products: ['Products & mixes', 'Bidhaa na michanganyiko'],
  processes: ['Processes', 'Michakato'],
  site: ['Locations & equipment', 'Maeneo na mitambo'],
  rules: ['Controls', 'Udhibiti'],
  people: ['People', 'Watu'],
});

/**
 * Typed by ReportKey, so a report key added to the contract will not compile until it has a name
 * here.
 */
export const REPORT_NAMES: Record<ReportKey, Words> = {
  'production-yield': ['Production & Yield', 'Uzalishaji na Ufanisi'],
  'stock-position': ['Stock Position', 'Hali ya Stoki'],
  'weighbridge-register': ['Weighbridge Register', 'Rejista ya Mzani'],
  'gatepass-register': ['Gate Pass Register', 'Rejista ya Hati za Getini'],
  'blast-register': ['Blasting Register', 'Rejista ya Ulipuaji'],
  'quarry-activity': ['Quarry Activity', 'Shughuli za Machimbo'],
  'equipment-utilization': ['Equipment Utilization', 'Matumizi ya Mitambo'],
  'fuel-usage': ['Fuel Usage', 'Matumizi ya Mafuta'],
  'mixing-register': ['Mixing Register', 'Rejista ya Michanganyiko'],
  'royalty-summary': ['Madini Royalty Summary', 'Muhtasari wa Mrabaha wa Madini'],
  'delivery-register': ['Delivery Register', 'Rejista ya Usafirishaji'],
  'transporter-payables': ['Transporter Payables', 'Madeni ya Wasafirishaji'],
  'salesperson-commission': ['Salesperson Commission', 'Kamisheni ya Wauzaji'],
};
