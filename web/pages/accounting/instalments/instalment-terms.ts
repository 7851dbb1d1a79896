/*
 * Words the fixed choices of contract selling in English and Swahili, for the selects and labels
 * of its screens. Each vocabulary is typed by a union from the contract types, and its keys are
 * the values that are stored and sent, so a label may be reworded freely but a key may not. The
 * hint for an identifier follows from the goods category and is worked out at the call.
 */
import type {
  ContractStatus,
  DeliveryTerms,
  GoodsCategory,
  PaymentType,
  PricingMethod,
} from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const categories = vocabulary<GoodsCategory>({
  general_goods: ['General goods', 'Bidhaa za kawaida'],
  phones: ['Phones', 'Simu'],
  electronics: ['Electronics', 'Vifaa vya kielektroniki'],
  appliances: ['Home appliances', 'Vifaa vya nyumbani'],
  furniture: ['Furniture', 'Samani'],
  solar: ['Solar', 'Sola'],
  machinery: ['Machinery and tools', 'Mashine na zana'],
  building_materials: ['Building materials', 'Vifaa vya ujenzi'],
  land: ['Land and plots', 'Ardhi na viwanja'],
});

/**
 * The choice made here decides which number a contract needs: fixed_price calls for contractPrice,
 * markup for markupPercent and fixed_installment for installmentAmount. The mapping itself is in
 * calledFor, so a new method needs a line there too.
 */
export const pricingMethods = vocabulary<PricingMethod>({
  fixed_price: ['Agreed contract price', 'Bei iliyokubaliwa'],
  markup: ['Markup on the cash price', 'Nyongeza kwenye bei ya taslimu'],
  fixed_installment: ['Fixed instalment', 'Rejesho lisilobadilika'],
});

export const paymentTypes = vocabulary<PaymentType>({
  deposit: ['Deposit', 'Malipo ya awali'],
  installment: ['Instalment', 'Rejesho'],
  penalty: ['Late fee', 'Ada ya kuchelewa'],
  settlement: ['Early settlement', 'Kumaliza mapema'],
});

/**
 * Of these, scheduled is the one for which calledFor asks for a deliveryDate.
 */
export const deliveryTerms = vocabulary<DeliveryTerms>({
  on_signing: ['At signing', 'Wakati wa kusaini'],
  after_deposit: ['Once the deposit is paid', 'Baada ya malipo ya awali'],
  on_completion: ['After the last instalment', 'Baada ya rejesho la mwisho'],
  scheduled: ['On a set date', 'Tarehe iliyopangwa'],
});

/**
 * The third word of an entry is its tone, from neutral to danger. A draft is worded by what it
 * waits for, the deposit.
 */
export const statuses = vocabulary<ContractStatus>({
  draft: ['Awaiting deposit', 'Unasubiri malipo ya awali', 'neutral'],
  active: ['Active', 'Unaendelea', 'info'],
  in_arrears: ['In arrears', 'Umechelewa', 'warning'],
  defaulted: ['Defaulted', 'Umekiukwa', 'danger'],
  returned: ['Goods returned', 'Bidhaa zimerudishwa', 'neutral'],
  cancelled: ['Cancelled', 'Umeghairiwa', 'neutral'],
  completed: ['Completed', 'Umekamilika', 'success'],
  settled: ['Settled early', 'Umelipwa mapema', 'success'],
});

/**
 * Phones and land have an identifier with a name of its own; the other categories share the
 * general wording. IMEI is the same in both languages and so skips lang.
 */
export function identifierHint(category: GoodsCategory): string {
  if (category === 'phones') return 'IMEI';
  if (category === 'land') return lang('Plot and block number', 'Namba ya kiwanja na kitalu');
  return lang('Serial / identifier', 'Namba ya utambulisho');
}
