/*
 * Holds the coffee wording as pairs of English and Swahili, for record types, phases, tabs and
 * reports. The tables keep both languages, and text is only picked when lang is called on a pair,
 * so typeName gives finished text while tabWords hands the pair on. The tab names also define the
 * CoffeeTab type, so that table is the one place where a tab is added or dropped.
 */
import { COFFEE_ACTION_WORDS } from '#contract/manufacturing/action-words.ts';
import type { Phase } from '#contract/manufacturing/coffee/chain.ts';
import type { ReportKey } from '#contract/manufacturing/coffee/roles.ts';
import type { Words } from '#contract/wording.ts';
import { lang } from '#core/language.ts';

/** Empty for a type of another mode. */
export function typeName(type: string): string {
  // The table is read with a plain string, so a type that it lacks gives undefined. Spreading that
  // into lang would throw, hence the check before the call.
  const words = COFFEE_ACTION_WORDS[type];
  return words ? lang(...words) : '';
}

/**
 * Typed by Phase, so a new phase does not compile until it has words here. tabName joins these
 * with an ampersand for a narrowed tab, which is why they are short.
 */
export const PHASE_NAMES: Record<Phase, Words> = {
  'coffee-advances': ['Contracts', 'Mikataba'],
  'coffee-cherry-intake': ['Cherry', 'Cherry'],
  'coffee-wet-mill': ['Wet mill', 'Kusindika'],
  'coffee-drying': ['Drying', 'Ukaushaji'],
  'coffee-parchment-intake': ['Dry coffee', 'Kahawa kavu'],
  'coffee-redry': ['Re-drying', 'Kukausha upya'],
  'coffee-warehouse-intake': ['Warehouse', 'Ghala'],
  'coffee-milling': ['Milling', 'Kusaga'],
  'coffee-grading': ['Grading', 'Kupanga madaraja'],
  'coffee-cupping': ['Cupping', 'Kuonja'],
  'coffee-roasting': ['Roasting', 'Kuchoma'],
  'coffee-grinding': ['Grinding', 'Kusaga unga'],
  'coffee-sale': ['Sales', 'Mauzo'],
};

/**
 * Checked with satisfies rather than given a type, since an annotation of Record<string, Words>
 * would widen the keys to any string and CoffeeTab would no longer catch a misspelt tab.
 */
const TAB_NAMES = {
  'coffee-farmers': ['Farmers', 'Wakulima'],
  'coffee-advances': ['Contracts & Advances', 'Mikataba na Mikopo'],
  'coffee-intake': ['Intake', 'Upokeaji'],
  'coffee-weighbridge': ['Weighbridge', 'Mzani'],
  'coffee-processing': ['Processing', 'Usindikaji'],
  'coffee-warehouse': ['Warehouse', 'Ghala'],
  'coffee-movements': ['Movements', 'Uhamishaji'],
  'coffee-batches': ['Stock Ledger', 'Leja ya Stoki'],
  'coffee-releases': ['Releases', 'Oda za Kutoa'],
  'coffee-sales': ['Sales', 'Mauzo'],
  'coffee-reports': ['Reports', 'Ripoti'],
  'coffee-setup': ['Coffee setup', 'Usanidi wa Kahawa'],
} satisfies Record<string, Words>;

export type CoffeeTab = keyof typeof TAB_NAMES;

/**
 * Returns the pair and not text, so the caller spreads it into lang when it draws.
 */
export function tabWords(tab: CoffeeTab): Words {
  return TAB_NAMES[tab];
}

export const REPORT_PREFIX = 'creport:';

/**
 * Typed by ReportKey, so each report must have a name before the code compiles.
 */
export const REPORT_NAMES: Record<ReportKey, Words> = {
  'farmer-statement': ['Farmer Payment History', 'Historia ya Malipo ya Wakulima'],
  'contract-performance': ['Contract Performance', 'Utekelezaji wa Mikataba'],
  'grade-mix': ['Grade & Quality Mix', 'Mchanganyiko wa Daraja na Ubora'],
  'moisture-trail': ['Moisture Trail', 'Ufuatiliaji wa Unyevu'],
  'buyer-sales': ['Buyer / Channel Sales', 'Mauzo kwa Mnunuzi / Njia'],
  'consignment-history': ['Consignment Settlements', 'Malipo ya Amana'],
  'cost-recovery': ['CF Cost Recovery', 'Urejeshaji wa Gharama'],
  'external-purchases': ['External Purchases', 'Manunuzi ya Nje'],
  'reception-weighbridge': ['Reception & Driver Liability', 'Mapokezi na Madeni ya Madereva'],
  'processing-yield': ['Processing Yield', 'Mavuno ya Usindikaji'],
  'bagging-custody': ['Bagging & Custody', 'Magunia na Makabidhiano'],
  'release-dispatch': ['Release & Dispatch', 'Kutoa na Kusafirisha'],
  'certification-status': ['Certification Status', 'Hali ya Uthibitisho'],
  'stock-valuation': ['Stock Valuation', 'Thamani ya Stoki'],
  'batch-traceability': ['Batch Traceability', 'Ufuatiliaji wa Makundi'],
  'movement-register': ['Movement Register', 'Daftari la Uhamishaji'],
  'movement-trail': ['Movement Approval Trail', 'Historia ya Idhini za Uhamishaji'],
  'movement-losses': ['Transit Losses', 'Hasara za Njiani'],
};
