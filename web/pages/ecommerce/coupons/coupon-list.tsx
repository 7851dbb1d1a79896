/*
 * Shows the store's coupons with their terms, usage and state, and lets the user edit, pause,
 * activate or delete them. One delete request serves both the row action and the bulk action, and
 * each of those asks its own question first. Several columns accept two names for the same field,
 * taking the second when the first has nothing to show.
 */
import type { StoreCoupon } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, codeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { buttonFor } from '../actions.ts';
import { bulkDelete } from '../bulk-delete.ts';
import { storeData } from '../store-data.ts';
import { STORE_WORDS } from '../store-words.ts';
import { couponIdOf, couponTypes, isActive } from './coupon-terms.ts';

const coupons = storeData.list('GET /ecommerce/coupons', 'coupons?');

/**
 * Sends at once and asks nothing, so whatever calls it must confirm first.
 */
const sendDelete = (coupon: StoreCoupon) =>
  storeData.call('DELETE /ecommerce/coupons/:couponId', { params: { couponId: couponIdOf(coupon) }, bare: true });

/**
 * The single delete: it asks, sends and reports through runRequest. Ticked rows go through
 * bulkDelete instead, which counts the refusals.
 */
function deleteCoupon(coupon: StoreCoupon) {
  return runRequest({
    confirm: { message: lang('Delete this coupon?', 'Futa kuponi hii?'), danger: true },
    request: () => sendDelete(coupon),
    success: lang('Coupon deleted', 'Kuponi imefutwa'),
    failure: lang('Failed to delete coupon', 'Imeshindwa kufuta kuponi'),
  });
}

function toggleCoupon(coupon: StoreCoupon) {
  // The new state is worked out once from the row as shown, and then decides both the request and
  // the message. An active coupon sends is_active false and reports "Coupon paused".
  const body = { is_active: !isActive(coupon) };
  return runRequest({
    request: () =>
      storeData.call('PUT /ecommerce/coupons/:couponId', { params: { couponId: couponIdOf(coupon) }, body }),
    success: body.is_active
      ? lang('Coupon activated', 'Kuponi imewashwa')
      : lang('Coupon paused', 'Kuponi imesitishwa'),
    failure: lang('Failed to update coupon', 'Imeshindwa kusasisha kuponi'),
  });
}

function valueText({ type, value }: StoreCoupon) {
  // Catches both null and undefined, but lets a real 0 through, which shows as "0%" on a
  // percentage coupon.
  if (value == null) return undefined;
  // Any type other than percentage is shown as money, including a missing one.
  return type === 'percentage' ? `${value}%` : formatMoney(value);
}

/**
 * A count of 0 is a real count and is kept, but a limit of 0 means no limit. A coupon used 3 times
 * with a limit of 0 reads "3 / ∞", and one with a limit of 50 reads "3 / 50".
 */
const usageText = (coupon: StoreCoupon) =>
  `${coupon.used_count ?? coupon.uses ?? 0} / ${coupon.maximum_uses || coupon.limit || '∞'}`;

export function View() {
  useFresh(coupons);
  return (
    <Screen id="tab-coupons" title={STORE_WORDS.coupons()} mainAction={buttonFor('ecCreateCoupon')}>
      <RecordList<StoreCoupon>
        source={coupons}
        rowKey={couponIdOf}
        empty={lang('No coupons yet.', 'Bado hakuna kuponi.')}
        columns={[
          { ...codeColumn(lang('Code', 'Msimbo'), (coupon) => coupon.code), strong: true },
          textColumn(WORDS.type(), (coupon) => couponTypes.label(coupon.type ?? '')),
          textColumn(lang('Value', 'Thamani'), valueText, { align: 'end' }),
          textColumn(lang('Usage', 'Matumizi'), usageText, { align: 'end', nowrap: true }),
          dateColumn(lang('Valid from', 'Kuanzia'), (coupon) => coupon.valid_from || coupon.validFrom, {
            phone: 'hidden',
          }),
          dateColumn(lang('Valid until', 'Hadi'), (coupon) => coupon.valid_to || coupon.validUntil, {
            phone: 'hidden',
          }),
          badgeColumn(WORDS.status(), (coupon) =>
            isActive(coupon) ? { label: STORE_WORDS.active(), tone: 'success' } : { label: lang('Inactive', 'Si hai') },
          ),
        ]}
        bulkActions={bulkDelete(lang('coupons', 'kuponi'), sendDelete)}
        rowActions={(coupon) => [
          {
            label: WORDS.edit(),
            // The form module is loaded on the first edit. The optional call does nothing if
            // forDialog answers with no module.
            run: async () => void (await forDialog(import('./coupon-dialogs.tsx')))?.editCoupon(coupon),
          },
          {
            label: isActive(coupon) ? lang('Pause', 'Sitisha') : lang('Activate', 'Washa'),
            // The row's label and the request both follow isActive, so "Pause" is offered exactly
            // where the request will switch the coupon off.
            run: () => toggleCoupon(coupon),
          },
          { label: WORDS.delete(), danger: true, run: () => deleteCoupon(coupon) },
        ]}
      />
    </Screen>
  );
}
