/*
 * Supplies the store's figures and its suggested next step for the phone home. Everything is read
 * from `orders`, `products` and `storeSetup` as they stand at the call, and no load is started
 * here, so a value stays empty until its resource has data.
 */
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { orders } from '../orders/order-data.ts';
import { products } from '../products/product-data.ts';
import { storeSetup } from '../store-data.ts';
import { STORE_WORDS } from '../store-words.ts';
import { countOf, revenueOf } from './store-figures.ts';

/**
 * Setup data that has not arrived gives no step either, so an owner who already has a store is not
 * told to name one during the load.
 */
export function nextStep(): NextStep | undefined {
  if (!storeSetup.data || storeSetup.data.store) return undefined;
  return {
    text: lang(
      'Name your store and give it an address to start selling online.',
      'Lipe duka lako jina na anwani ili uanze kuuza mtandaoni.',
    ),
    label: STORE_WORDS.setup(),
    run: () => showSection('setup'),
  };
}

export function figures(): HomeFigures {
  // Undefined before the orders load and 0 when none wait; both give the pill the tone 'pos'.
  const pending = orders.data && countOf(orders.data, 'pending');
  return {
    headline: { label: lang('Revenue', 'Mapato'), value: orders.data && formatMoney(revenueOf(orders.data)) },
    pill: {
      label: lang('Pending orders', 'Oda zinazosubiri'),
      value: orders.data && formatNumber(pending),
      tone: pending ? 'warn' : 'pos',
    },
    ticker: [
      { label: STORE_WORDS.orders(), value: orders.data && formatNumber(orders.data.length) },
      { label: STORE_WORDS.products(), value: products.data && formatNumber(products.data.length) },
    ],
    nextStep: nextStep(),
  };
}
