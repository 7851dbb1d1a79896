/*
 * Merges the built-in taxes, the company's changes to their rates and its custom taxes into one
 * list, finds the type that fits a line, and saves changes. Types hold percentages while lines
 * hold fractions, so `toFraction` comes before any comparison. Both kinds of save go through
 * `saveTaxes`.
 */
import { toFraction } from '#contract/accounting/document-totals.ts';
import { BUILT_IN_TAX_RATES } from '#contract/accounting/other-tax.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { changeLookups, type CustomTax, localLookups, type Lookups } from '#features/accounting-lookups/lookups.ts';

export interface TaxType extends CustomTax {
  description: string;
  /** Whether the member may change the rate. That of a built-in tax is accounting's. */
  configurable: boolean;
  /**
   * Tells `saveTaxRate` which of the two stored lists holds the rate.
   */
  custom?: boolean;
}

/** The tax of one line. */
export interface ChosenTax {
  /** A fraction: 0.18. */
  taxRate: number;
  /** Tells apart types of the same rate. Empty on a stored line, which keeps only its rate. */
  taxId: string;
}

function builtInTaxes(): Omit<TaxType, 'description'>[] {
  const configurable = hasAppAccess('accounting');
  const taxes: [id: keyof typeof BUILT_IN_TAX_RATES, name: string, configurable: boolean][] = [
    ['none', lang('No Tax', 'Bila Kodi'), false],
    ['vat', 'VAT', configurable],
    ['vat-zanzibar', lang('Zanzibar VAT', 'VAT ya Zanzibar'), configurable],
    ['zero-rated', lang('Zero-rated', 'Kiwango sifuri'), false],
    ['exempt', lang('Exempt', 'Imesamehewa'), false],
  ];
  return taxes.map(([id, name, mayChange]) => ({ id, name, rate: BUILT_IN_TAX_RATES[id], configurable: mayChange }));
}

/**
 * An override `{ id: 'vat', rate: 16 }` makes VAT 16 whatever its built-in rate, and an override
 * of 0 counts too. For custom taxes the flags come after the spread, so stored values cannot
 * change them, while a stored description replaces the empty one.
 */
export function getTaxTypes({ taxTypes = [], customTaxes = [] }: Lookups = localLookups()): TaxType[] {
  return [
    ...builtInTaxes().map((tax) => ({
      ...tax,
      description: '',
      rate: taxTypes.find(({ id }) => id === tax.id)?.rate ?? tax.rate,
    })),
    ...customTaxes.map((tax) => ({ description: '', ...tax, configurable: true, custom: true })),
  ];
}

/** The type that a line shows. A rate that no type has belongs to none, and so stays exactly as it is. */
export function taxTypeOf({ taxRate, taxId }: ChosenTax, types: readonly TaxType[]): TaxType | undefined {
  // The rate decides first, and the id only chooses among types of that rate. A line at 0.18
  // without an id gets the first type of 18%, and built-in types precede custom ones. At 0 the id
  // must match, or the line has no type.
  const ofThisRate = types.filter(({ rate }) => toFraction(rate) === taxRate);
  return ofThisRate.find(({ id }) => id === taxId) ?? (taxRate > 0 ? ofThisRate[0] : undefined);
}

async function saveTaxes(tax: TaxType, change: (current: Lookups) => Lookups): Promise<Result<TaxType>> {
  const result = await changeLookups(change);
  // Has to follow the change, because `getTaxTypes()` reads the local lookups at the moment of the
  // call. The request is not awaited, and the result returned is that of `changeLookups` alone.
  if (result.ok) void companyInQuery.call('PATCH /settings', { body: { taxTypes: getTaxTypes() } });
  return mapResult(result, () => tax);
}

export function saveTaxRate(tax: TaxType, rate: number): Promise<Result<TaxType>> {
  const { id } = tax;
  // Works on the current lists handed in, not on those the dialog was opened with. The old
  // override is dropped before the new one is added, so an id has one at most.
  return saveTaxes({ ...tax, rate }, ({ taxTypes = [], customTaxes = [] }) =>
    tax.custom
      ? { customTaxes: customTaxes.map((custom) => (custom.id === id ? { ...custom, rate } : custom)) }
      : { taxTypes: [...taxTypes.filter((override) => override.id !== id), { id, rate }] },
  );
}

export function addCustomTax(name: string, rate: number): Promise<Result<TaxType>> {
  // "Excise Duty" becomes `custom_excise_duty_` and the time in milliseconds, which tells apart
  // taxes of the same name added at different moments.
  const tax = { id: `custom_${name.toLowerCase().replaceAll(/[^a-z0-9]/g, '_')}_${Date.now()}`, name, rate };
  return saveTaxes({ ...tax, description: '', configurable: true, custom: true }, ({ customTaxes = [] }) => ({
    customTaxes: [...customTaxes, tax],
  }));
}
