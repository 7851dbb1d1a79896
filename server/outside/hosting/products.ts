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
  pricingByCycle: Partial<Record<Cycle, number>>;
}

const yearly = (price: number) => ({ annually: price, biennially: price * 1.9, triennially: price * 2.7 });
const SHARED = {
  groupId: '1',
  groupName: 'Shared Hosting',
  type: 'hostingaccount',
  customFields: [{ id: 1, name: 'Company TIN' }],
};

export const PRODUCTS: Product[] = [
  {
    ...SHARED,
    whmcsProductId: '1',
    name: 'Starter Hosting',
    diskMb: 5120,
    pricingByCycle: yearly(120_000),
    features: ['5 GB of storage', '10 mailboxes', 'Free SSL certificate', 'Weekly backups'],
  },
  {
    ...SHARED,
    whmcsProductId: '2',
    name: 'Business Hosting',
    diskMb: 20_480,
    pricingByCycle: yearly(240_000),
    features: ['20 GB of storage', '50 mailboxes', 'Free SSL certificate', 'Daily backups'],
  },
  {
    ...SHARED,
    whmcsProductId: '3',
    name: 'Corporate Hosting',
    diskMb: 81_920,
    pricingByCycle: yearly(480_000),
    features: ['80 GB of storage', 'Unlimited mailboxes', 'Daily backups', 'Support by phone'],
  },
  {
    whmcsProductId: '4',
    groupId: '2',
    groupName: 'Servers',
    type: 'server',
    name: 'Cloud Server',
    diskMb: 163_840,
    pricingByCycle: { monthly: 95_000, ...yearly(1_050_000) },
    features: ['4 cores and 8 GB of memory', '160 GB of storage', 'Hosted in Dar es Salaam'],
    configOptions: [
      {
        id: 1,
        name: 'Operating system',
        choices: [
          { id: 1, name: 'Debian' },
          { id: 2, name: 'Ubuntu' },
        ],
      },
      { id: 2, name: 'Extra IP addresses', type: 'quantity' },
    ],
  },
];

export const REGISTRAR = { slug: 'sandbox', displayName: 'Sandbox registrar' };
export const DOMAIN_PRICE = 25_000;

export const GATEWAYS = [
  { slug: 'banktransfer', displayName: 'Bank Transfer' },
  { slug: 'mobilemoney', displayName: 'Mobile Money' },
  { slug: 'mailin', displayName: 'Cash or Cheque' },
];

export const findProduct = (id: Id | undefined) => PRODUCTS.find((product) => product.whmcsProductId === String(id));

export const shillingsPer = (currency = 'TZS') => SANDBOX_RATES[currency] ?? 1;

/** Prices are kept in shillings, and billed in the client's currency. */
export const priceIn = (shillings: number, currency?: string) => roundMoney(shillings / shillingsPer(currency));

export function requireDomainName(name: string, action: string): string {
  const domain = name.trim().toLowerCase();
  return /^([a-z\d]([a-z\d-]{0,61}[a-z\d])?\.)+[a-z]{2,}$/.test(domain)
    ? domain
    : refuseAction(action, 'The domain name is not valid.');
}

export function isDomainFree(context: TenantContext, name: string): boolean {
  const domain = requireDomainName(name, 'DomainWhois');
  return hostedDomains.list(context, { domain }).every((held) => hasStatus(held, 'cancelled'));
}
