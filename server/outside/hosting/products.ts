/*
 * Holds the fixed catalogue of hosting packages, the domain price and the payment methods, with
 * the helpers that look up, convert and check them. Prices stay in shillings until `priceIn`
 * divides them by the rate of the client's currency. Domain names pass through one check that also
 * normalises them, so that the search for a holder compares like with like.
 */
import { inBoth } from '#contract/both-languages.ts';
// What the hosting sandbox sells, and its registrar.
import { type Cycle, hasStatus, type Id } from '#contract/hosting/billing.ts';
import type { HostingProduct } from '#contract/hosting/records.ts';
import { roundMoney } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { SANDBOX_RATES } from '../central-bank.ts';
import { hostedDomains, refuseAction } from './provider.ts';

interface Product extends HostingProduct {
  whmcsProductId: string;
  groupId: string;
  type: string;
  features: string[];
  diskMb?: number;
  /**
   * A cycle that is left out is not for sale, and `offerOf` refuses it.
   */
  pricingByCycle: Partial<Record<Cycle, number>>;
}

/**
 * Longer terms cost less than the same number of single years: 120,000 a year becomes 228,000 for
 * two years and 324,000 for three.
 */
const yearly = (price: number) => ({ annually: price, biennially: price * 1.9, triennially: price * 2.7 });
const SHARED = {
  groupId: '1',
  groupName: inBoth(['Shared Hosting', 'Hosting ya Pamoja']),
  type: 'hostingaccount',
  customFields: [{ id: 1, name: 'Company TIN' }],
};

export const STARTER_HOSTING = inBoth(['Starter Hosting', 'Hosting ya Kuanzia']);
export const BUSINESS_HOSTING = inBoth(['Business Hosting', 'Hosting ya Biashara']);

/**
 * The ids are strings, as `findProduct` compares them. `diskMb` and the storage named in the
 * features are written separately and have to be changed together: 5 GB stands beside 5120.
 */
export const PRODUCTS: Product[] = [
  {
    ...SHARED,
    whmcsProductId: '1',
    name: STARTER_HOSTING,
    diskMb: 5120,
    pricingByCycle: yearly(120_000),
    features: [
      inBoth(['5 GB of storage', 'Hifadhi ya GB 5']),
      inBoth(['10 mailboxes', 'Masanduku 10 ya barua']),
      inBoth(['Free SSL certificate', 'Cheti cha SSL bila malipo']),
      inBoth(['Weekly backups', 'Nakala rudufu kila wiki']),
    ],
  },
  {
    ...SHARED,
    whmcsProductId: '2',
    name: BUSINESS_HOSTING,
    diskMb: 20_480,
    pricingByCycle: yearly(240_000),
    features: [
      inBoth(['20 GB of storage', 'Hifadhi ya GB 20']),
      inBoth(['50 mailboxes', 'Masanduku 50 ya barua']),
      inBoth(['Free SSL certificate', 'Cheti cha SSL bila malipo']),
      inBoth(['Daily backups', 'Nakala rudufu kila siku']),
    ],
  },
  {
    ...SHARED,
    whmcsProductId: '3',
    name: inBoth(['Corporate Hosting', 'Hosting ya Kampuni Kubwa']),
    diskMb: 81_920,
    pricingByCycle: yearly(480_000),
    features: [
      inBoth(['80 GB of storage', 'Hifadhi ya GB 80']),
      inBoth(['Unlimited mailboxes', 'Masanduku ya barua bila kikomo']),
      inBoth(['Daily backups', 'Nakala rudufu kila siku']),
      inBoth(['Support by phone', 'Msaada kwa simu']),
    ],
  },
  {
    whmcsProductId: '4',
    groupId: '2',
    groupName: inBoth(['Servers', 'Seva']),
    type: 'server',
    name: inBoth(['Cloud Server', 'Seva ya Wingu']),
    diskMb: 163_840,
    pricingByCycle: { monthly: 95_000, ...yearly(1_050_000) },
    features: [
      inBoth(['4 cores and 8 GB of memory', 'Core 4 na kumbukumbu ya GB 8']),
      inBoth(['160 GB of storage', 'Hifadhi ya GB 160']),
      inBoth(['Hosted in Dar es Salaam', 'Ipo Dar es Salaam']),
    ],
    configOptions: [
      {
        id: 1,
        name: inBoth(['Operating system', 'Mfumo endeshi']),
        choices: [
          { id: 1, name: 'Debian' },
          { id: 2, name: 'Ubuntu' },
        ],
      },
      { id: 2, name: inBoth(['Extra IP addresses', 'Anwani za IP za ziada']), type: 'quantity' },
    ],
  },
];

/**
 * `extendDomain` puts this slug on a domain that has no registrar yet.
 */
export const REGISTRAR = { slug: 'sandbox', displayName: 'Sandbox registrar' };
/**
 * In shillings for one year. `domainLines` converts it and multiplies it by the years.
 */
export const DOMAIN_PRICE = 25_000;

/**
 * `placeOrder` accepts only these slugs. Its default, `banktransfer`, has to stay among them, or
 * orders that name no method are refused.
 */
export const GATEWAYS = [
  { slug: 'banktransfer', displayName: inBoth(['Bank Transfer', 'Uhamisho wa Benki']) },
  { slug: 'mobilemoney', displayName: inBoth(['Mobile Money', 'Pesa kwa Simu']) },
  { slug: 'mailin', displayName: inBoth(['Cash or Cheque', 'Taslimu au Hundi']) },
];

/**
 * The id is compared as text, so the number 2 finds product `2`. An undefined id matches no
 * product and gives `undefined`.
 */
export const findProduct = (id: Id | undefined) => PRODUCTS.find((product) => product.whmcsProductId === String(id));

/**
 * No currency means shillings. A currency without a rate counts as 1, so its prices keep the same
 * figure as in shillings.
 */
export const shillingsPer = (currency = 'TZS') => SANDBOX_RATES[currency] ?? 1;

/** Prices are kept in shillings, and billed in the client's currency. */
export const priceIn = (shillings: number, currency?: string) => roundMoney(shillings / shillingsPer(currency));

export function requireDomainName(name: string, action: string): string {
  const domain = name.trim().toLowerCase();
  // Needs at least one dot and a last part of two or more letters. The other parts have 1 to 63
  // letters, digits or hyphens, with no hyphen at either end. ` Shop.TEST ` becomes `shop.test`,
  // while `shop` and `-shop.test` are refused.
  return /^([a-z\d]([a-z\d-]{0,61}[a-z\d])?\.)+[a-z]{2,}$/.test(domain)
    ? domain
    : refuseAction(action, ['The domain name is not valid.', 'Jina la kikoa si sahihi.']);
}

export function isDomainFree(context: TenantContext, name: string): boolean {
  // A malformed name is refused and not answered with false.
  const domain = requireDomainName(name, 'DomainWhois');
  // A cancelled record does not hold its name, so the domain can be ordered again. With no record
  // at all, `every` is true and the name is free.
  return hostedDomains.list(context, { domain }).every((held) => hasStatus(held, 'cancelled'));
}
