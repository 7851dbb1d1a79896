import { lang } from '#core/language.ts';
import { tenant } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';

/**
 * The tax codes that inventory stores with an item, and their rates.
 * Zero-rated and exempt are both 0%, but Tanzanian VAT tells them apart.
 */
export function itemTaxes() {
  return [
    { value: 'zero-rated', label: lang('Zero-rated (0%)', 'Kiwango sifuri (0%)'), rate: 0 },
    { value: 'vat-18', label: 'VAT 18%', rate: 0.18 },
    { value: 'vat-0', label: lang('VAT Exempt (0%)', 'Msamaha wa VAT (0%)'), rate: 0 },
    { value: 'excise', label: lang('Excise Duty', 'Ushuru wa Bidhaa'), rate: 0 },
    { value: 'stamp', label: lang('Stamp Duty', 'Ushuru wa Stempu'), rate: 0 },
    { value: 'wht-5', label: lang('Withholding Tax 5%', 'Kodi ya Zuio 5%'), rate: 0.05 },
    { value: 'wht-10', label: lang('Withholding Tax 10%', 'Kodi ya Zuio 10%'), rate: 0.1 },
    { value: 'none', label: lang('No Tax (0%)', 'Bila Kodi (0%)'), rate: 0 },
  ];
}

/** Whoever is registered has a VRN. */
export const isVatRegistered = () => Boolean(tenant.value?.vrn || settingText(tenantSettings.data, 'vrn'));

/** The tax that new items start with: a company with a VRN charges VAT unless it says otherwise. */
export const startingTax = (withoutVrn = 'zero-rated') => (isVatRegistered() ? 'vat-18' : withoutVrn);

/** The price that is entered is the one before tax. */
export const taxHint = (code: string) =>
  code === 'vat-18' && lang('VAT is added to the price entered.', 'VAT huongezwa juu ya bei iliyowekwa.');

const QUICK_CODES = ['none', 'vat-18', 'wht-5', 'wht-10', 'excise', 'stamp'];

/** The few that the quick form offers. */
export const quickTaxes = () => QUICK_CODES.flatMap((code) => itemTaxes().find(({ value }) => value === code) ?? []);

export const taxRateOf = (code: string) => itemTaxes().find(({ value }) => value === code)?.rate;
