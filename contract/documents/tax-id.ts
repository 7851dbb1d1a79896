type Typed = string | null | undefined;

const AFTER_LABEL = /^(?:\s*(?:no\.?|number|nambari|namba|#))?(?:\s*[:\-–#.]\s*|\s+|(?=\d))/i;
const OWN_LABEL = /^[a-z][a-z ./]{1,11}:\s*\S/i;

/** A tax number without the label its owner typed in front of it: `TIN No. 123` gives `123`. */
export function vxTaxIdValue(label: string, value: Typed): string {
  const text = (value ?? '').replaceAll(/\s+/g, ' ').trim();
  if (!label || !text.toLowerCase().startsWith(label.toLowerCase())) return text;

  const rest = text.slice(label.length);
  if (!rest) return '';
  return AFTER_LABEL.test(rest) ? rest.replace(AFTER_LABEL, '').trim() : text;
}

/** A Zanzibar business writes `ZRA: 123` into its VRN field, and that label stands. */
function hasOwnLabel(value: Typed): boolean {
  return OWN_LABEL.test((value ?? '').trim());
}

/** The line to print, with its label exactly once; empty when there is no number. */
export function vxTaxIdLine(label: string, value: Typed, separator = ': '): string {
  const number = vxTaxIdValue(label, value);
  return !number || hasOwnLabel(number) ? number : label + separator + number;
}

export const VexlaTaxId = { line: vxTaxIdLine, strip: vxTaxIdValue, hasOwnLabel };
