export const DEFAULT_TAX = { vatRate: 0.18, professionalWhtRate: 0.05 };

export type LegalFeeTax = typeof DEFAULT_TAX;

/** The firm's own rates over the defaults. A rate of 0 counts as not given. */
export function legalFeeTax(own: Partial<LegalFeeTax> = {}): LegalFeeTax {
  return {
    vatRate: own.vatRate || DEFAULT_TAX.vatRate,
    professionalWhtRate: own.professionalWhtRate || DEFAULT_TAX.professionalWhtRate,
  };
}
