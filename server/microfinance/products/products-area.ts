/*
 * Manages the loan products a lender offers: adding, seeding, editing, switching on and off, and
 * deleting. Input first passes the field shapes, then the checks that compare fields with one
 * another, and is then written through the change log. Single additions and the standard set share
 * one path, so both meet the same checks. Deleting is refused while loans or open applications
 * refer to the product.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, longText, positiveAmount, requiredName, shortText, wholeNumber } from '#contract/field-shapes.ts';
import type { ProductInput } from '#contract/microfinance/applications/application-requests.ts';
import { isClosed } from '#contract/microfinance/applications/application-rules.ts';
import { DURATION_UNITS, FREQUENCIES, INTEREST_METHODS } from '#contract/microfinance/applications/product.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { installmentCount, MOST_INSTALLMENTS } from '#contract/microfinance/loans/loan-schedule.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { clearableAmount, withReason } from '../input-shapes.ts';
import { loans } from '../loans/loan-records.ts';
import { applications, products } from '../records.ts';
import { defineTrashable } from '../trash.ts';
import { STANDARD_PRODUCTS } from './standard-products.ts';

const chargeType = v.nullish(v.picklist(['flat', 'percentage']));

/**
 * There is no field for whether the product is active, so a value sent for it is dropped and an
 * edit cannot switch a product on or off.
 */
const productInput = v.object({
  name: requiredName(inBoth(['The product needs a name.', 'Bidhaa ya mkopo inahitaji jina.'])),
  description: v.nullish(longText),
  productType: v.optional(shortText),
  interestRatePerAnnum: v.pipe(amount, v.maxValue(1200)),
  interestMethod: v.picklist(INTEREST_METHODS),
  repaymentFrequency: v.picklist(FREQUENCIES),
  minAmount: amount,
  maxAmount: positiveAmount,
  minDuration: wholeNumber(1),
  maxDuration: wholeNumber(1),
  durationUnit: v.picklist(DURATION_UNITS),
  processingFeeType: chargeType,
  processingFeeValue: clearableAmount,
  feeCollectionMethod: v.optional(v.picklist(['upfront', 'amortized'])),
  insuranceFeeType: chargeType,
  insuranceFeeValue: clearableAmount,
  legalFeeType: chargeType,
  legalFeeValue: clearableAmount,
  penaltyType: v.nullish(v.picklist(['flat', 'flat_per_installment', 'percentage_arrears', 'percentage_principal'])),
  penaltyValue: clearableAmount,
  penaltyGraceDays: v.nullish(wholeNumber(0, 365)),
  requiresCollateral: v.optional(v.boolean()),
  collateralTypes: v.optional(v.array(shortText)),
  requiresGuarantor: v.optional(v.boolean()),
  minGuarantors: v.optional(wholeNumber(0, 20)),
  loanOfficerLimit: clearableAmount,
  branchManagerLimit: clearableAmount,
});

/**
 * Holds the rules that a single field cannot express, and returns the input unchanged so that it
 * can be used inside the call that saves it. Equal minimum and maximum are allowed, which fixes
 * the amount or the term.
 */
function checked(input: ProductInput): ProductInput {
  if (input.minAmount > input.maxAmount || input.minDuration > input.maxDuration) {
    refuse(400, 'invalid_range', [
      'A minimum cannot be above its maximum.',
      'Kima cha chini hakiwezi kuzidi kima cha juu.',
    ]);
  }
  // The longest term gives the most instalments, so checking it covers the shorter ones as well.
  if (installmentCount(input.maxDuration, input.durationUnit, input.repaymentFrequency) > MOST_INSTALLMENTS) {
    refuse(400, 'term_too_long', [
      `A loan can have at most ${MOST_INSTALLMENTS} instalments.`,
      `Mkopo unaweza kuwa na marejesho ${MOST_INSTALLMENTS} au chini.`,
    ]);
  }
  // A fee whose type is missing is treated like a percentage here: 99.5 passes and 100 is refused.
  // A flat fee of 100 is an amount of money and passes.
  if (input.processingFeeType !== 'flat' && (input.processingFeeValue ?? 0) >= 100) {
    refuse(400, 'fee_exceeds_loan', [
      'The processing fee would take the whole loan.',
      'Ada ya maombi ingemaliza mkopo wote.',
    ]);
  }
  return input;
}

/**
 * The active flag comes after the input, so a new product can be used at once.
 */
function addProduct(context: TenantContext, input: ProductInput) {
  return createRecord(context, products, { ...checked(input), isActive: true });
}

const trashProduct = defineTrashable(products, {
  permission: lending.right('delete_product'),
  // Loans count whatever their state, as even a finished one still refers to its product.
  // Applications count only while open, so two loans, one open application and five closed ones
  // give 3.
  beforeTrash(context, { productId }) {
    const open = applications.list(context, { productId }).filter((application) => !isClosed(application));
    const count = loans.count(context, { productId }) + open.length;
    if (count > 0)
      refuse(409, 'product_in_use', [
        `This product is used by ${count} loan(s) or open application(s).`,
        `Bidhaa hii ya mkopo inatumika kwenye mikopo au maombi ${count}.`,
      ]);
  },
});

/**
 * Named so that the routes below can pass it in shorthand.
 */
const permission = lending.right('manage_products');
/**
 * An edit sends the whole product again, not just the changed fields, so the range checks have
 * both ends to compare.
 */
const productChanges = v.object({ ...productInput.entries, ...withReason });

export const loanProductsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/products', (context) => ({ products: products.list(context) })),

    serve('POST /mf/products', { permission, body: productInput }, (context) =>
      reply(201, addProduct(context, context.body)),
    ),

    serve('POST /mf/products/seed', { permission }, (context) => {
      // Products are matched by name, so seeding twice adds nothing the second time. A standard
      // product that has since been renamed no longer matches and is added again.
      const missing = STANDARD_PRODUCTS.filter(({ name }) => !products.findBy(context, { name }));
      for (const product of missing) addProduct(context, product);
      return { seeded: missing.length };
    }),

    serve('PUT /mf/products/:productId', { permission, body: productChanges }, (context) => {
      // The reason is taken off the input so that it goes to the change log and not into the
      // product.
      const { editReason: reason, ...input } = context.body;
      return changeRecord(context, products, context.params.productId, checked(input), { reason });
    }),

    serve('PATCH /mf/products/:productId/activate', { permission }, (context) =>
      changeRecord(context, products, context.params.productId, { isActive: true }, { action: 'activated' }),
    ),

    serve('PATCH /mf/products/:productId/deactivate', { permission }, (context) =>
      changeRecord(context, products, context.params.productId, { isActive: false }, { action: 'deactivated' }),
    ),

    serve('DELETE /mf/products/:productId', (context) => trashProduct(context, context.params.productId)),
  ],
});
