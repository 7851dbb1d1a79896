/*
 * Cuts engagement subtypes and institution names to short labels for the dashboard. Listed names
 * get a fixed label, and others are cut near twelve characters.
 */
import { shownName } from '../labels/human-label.ts';

const SUBTYPE_CHIPS = new Map([
  ['annual return', 'Annual'],
  ['annual returns', 'Annual'],
  ['brela annual return', 'BRELA'],
  ['tra compliance', 'TRA'],
  ['tax compliance', 'Tax'],
  ['work permit', 'Permit'],
  ['licensing', 'Licence'],
]);

const INSTITUTION_CHIPS = ['KRA', 'BRELA', 'TRA', 'NSSF', 'Immigration', 'TCRA', 'BOT', 'CMSA', 'NIDA', 'CAK', 'CMA'];

/** "Ministry of Lands" is cut to "Ministry of", and loses that last word. */
function shortened(text: string): string {
  if (text.length <= 12) return text;
  const start = text.slice(0, 11);
  // A single long word would leave nothing, so the plain cut is kept: "Environmental" becomes
  // "Environment".
  return start.replace(/\s*\S*$/, '') || start;
}

export function subtypeChip(subtype: string | undefined): string {
  const full = shownName(subtype);
  const bare = full.replace(/\s*\b(returns?|filings?|compliance|advisory)$/i, '').trim();
  // The fixed labels are looked up by the full name, before its ending is dropped. A name that is
  // only "Advisory" strips to nothing and is shown in full.
  return SUBTYPE_CHIPS.get(full.toLowerCase()) ?? (shortened(bare) || full);
}

export function institutionChip(institution: string): string {
  const name = institution.trim();
  if (/registrar\s+of\s+companies/i.test(name)) return 'Registrar';
  if (/companies\s+registry/i.test(name)) return 'Registry';
  return INSTITUTION_CHIPS.find((chip) => chip.toLowerCase() === name.toLowerCase()) ?? shortened(name);
}
