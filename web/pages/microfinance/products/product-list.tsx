/*
 * Draws the loan product screen: a table over the shared `products` list, with actions to create,
 * seed, edit, switch on or off and delete. Each write is a small function that passes a
 * `lendingData.call` to `runRequest` along with translated texts for success and failure. The
 * cells take most of their wording from product-words.ts and the shared term vocabularies.
 * Permissions are read while rendering: 'manage_products' opens the creating and editing actions,
 * and 'delete_product' opens deletion by itself.
 */
import { Sprout } from 'lucide-preact';
import { guarantorsNeeded } from '#contract/microfinance/applications/application-rules.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { frequencies, interestMethods, statusLook } from '#features/microfinance/terms.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { mfCan } from '../access.ts';
import { errorAndReason, lendingData, products } from '../lending-data.ts';
import { monthlyRate, processingFee, termRange } from './product-words.ts';

/**
 * A dynamic import, so the form's code is fetched when an action first needs it and not with the
 * list. Later calls get the same loaded module.
 */
const forms = () => import('./product-form.tsx');

function seedProducts() {
  return runRequest({
    request: () => lendingData.call('POST /mf/products/seed', { body: { createdByUserId: actingUserId() } }),
    // An answer without `seeded` counts as 0, so the message shows a number and not "undefined".
    success: ({ seeded = 0 }) => lang(`${counted(seeded, 'product')} seeded!`, `Bidhaa ${seeded} zimeandikishwa!`),
    failure: errorAndReason(),
  });
}

/**
 * Flips the state that the row shows. `isActive` is taken once from the row and picks both the
 * endpoint and the success text, so the two agree.
 */
function toggleProduct({ productId, isActive }: LoanProduct) {
  // One input serves both endpoints, which differ only in their last path segment. `as const`
  // keeps `bare` typed as the literal true.
  const input = { bare: true, params: { productId }, body: {} } as const;
  return runRequest({
    request: () =>
      isActive
        ? lendingData.call('PATCH /mf/products/:productId/deactivate', input)
        : lendingData.call('PATCH /mf/products/:productId/activate', input),
    success: isActive
      ? lang('Product deactivated!', 'Bidhaa imezimwa!')
      : lang('Product activated!', 'Bidhaa imewashwa!'),
    failure: errorAndReason(),
  });
}

/**
 * Picks the text for a refused deletion. The check for a product in use comes first, so a refusal
 * that carries both that marker and status 403 still advises deactivation. Data containing "used
 * by 3 loans", for example, matches the first pattern.
 */
function whyNotDeleted(failure: Failure): string {
  // The whole answer is searched as text, so it does not matter which field holds the marker.
  // Without data the pattern is tested against "undefined", which matches neither expression.
  const said = JSON.stringify(failure.data);
  if (/product_in_use|used by \d+ loan/i.test(said)) {
    return lang(
      'Cannot delete a product used by loans. Deactivate it instead.',
      'Huwezi kufuta bidhaa inayotumiwa na mikopo. Izime badala yake.',
    );
  }
  // A failure that is neither a 403 nor mentions "privileged" gets the common wording; what is
  // left below is a lack of permission.
  if (failure.status !== 403 && !/privileged/i.test(said)) return failureText(failure, errorAndReason());
  return lang(
    'You are not allowed to delete products (directors/owner only).',
    'Huna ruhusa ya kufuta bidhaa (wakurugenzi/owner pekee).',
  );
}

/**
 * Unlike the other writes here, this one explains its failures through `whyNotDeleted`, because a
 * refusal can have a cause that the user can act on.
 */
function deleteProduct({ productId, name }: LoanProduct) {
  const message = lang(
    `Delete product ${name}? This cannot be undone.`,
    `Una uhakika unataka kufuta bidhaa ${name}? Hii haiwezi kutenduliwa.`,
  );
  return runRequest({
    confirm: { message, okText: WORDS.delete(), danger: true },
    request: () => lendingData.call('DELETE /mf/products/:productId', { bare: true, params: { productId } }),
    success: lang('Product moved to Trash.', 'Bidhaa imehamishiwa Tupio.'),
    failure: whyNotDeleted,
  });
}

/**
 * Lists what a borrower must provide. The number comes from `guarantorsNeeded`, not straight from
 * the product's fields, and a count of 0 leaves that part out.
 */
function security(product: LoanProduct): string {
  const guarantors = guarantorsNeeded(product);
  return dotted(
    product.requiresCollateral && lang('Collateral', 'Dhamana'),
    guarantors > 0 && lang(`Guarantors: ${guarantors}`, `Wadhamini: ${guarantors}`),
  );
}

export function View() {
  useFresh(products);
  // Shared by the toolbar and the row actions. When it is false those entries become `false`
  // instead of an action.
  const mayManage = mfCan('manage_products');
  return (
    <Screen
      title={lang('Loan Products', 'Bidhaa za Mikopo')}
      mainAction={
        mayManage && { label: lang('New Product', 'Bidhaa Mpya'), run: async () => void (await forms()).newProduct() }
      }
      moreActions={[
        mayManage && {
          label: lang('Add standard products', 'Ongeza bidhaa za kawaida'),
          icon: Sprout,
          run: seedProducts,
        },
      ]}
    >
      <RecordList<LoanProduct>
        source={products}
        rowKey={(product) => product.productId}
        empty={lang('No loan products yet.', 'Bado hakuna bidhaa za mikopo.')}
        columns={[
          textColumn(WORDS.product(), (product) => product.name, {
            strong: true,
            // The description is dropped on the phone layout by giving no detail at all.
            detail: (product) => (isPhoneLayout.value ? undefined : product.description),
          }),
          textColumn(lang('Interest', 'Riba'), monthlyRate, {
            nowrap: true,
            // The rate is shown by the month, and the method below it tells how that rate is
            // applied: the same figure costs differently under another method.
            detail: (product) => interestMethods.label(product.interestMethod),
          }),
          textColumn(lang('Fee', 'Ada'), processingFee, { phone: 'hidden' }),
          textColumn(lang('Term', 'Muda'), termRange, {
            nowrap: true,
            detail: (product) => frequencies.label(product.repaymentFrequency),
          }),
          amountColumn(lang('Up to', 'Hadi'), (product) => product.maxAmount, {
            // The minimum stands under the maximum, so one column gives both ends of the allowed
            // amount.
            detail: (product) => lang('from ', 'kuanzia ') + formatMoney(product.minAmount),
          }),
          textColumn(lang('Security', 'Dhamana'), security, { nowrap: true, phone: 'hidden' }),
          badgeColumn(WORDS.status(), (product) =>
            product.isActive ? statusLook('active') : { label: lang('Inactive', 'Imezimwa') },
          ),
        ]}
        rowActions={(product) => [
          mayManage && { label: WORDS.edit(), run: async () => void (await forDialog(forms()))?.editProduct(product) },
          mayManage && {
            label: product.isActive ? lang('Deactivate', 'Zima') : lang('Activate', 'Washa'),
            // The label above and this call read the same row, so the action does what its label
            // says for the state on screen.
            run: () => toggleProduct(product),
          },
          mfCan('delete_product') && { label: WORDS.delete(), danger: true, run: () => deleteProduct(product) },
        ]}
      />
    </Screen>
  );
}
