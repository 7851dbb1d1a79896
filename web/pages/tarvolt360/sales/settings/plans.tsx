/*
 * Lists the instalment plans a company can reuse, with actions to add, edit, activate and
 * deactivate them. RegisterList draws the rows, scheduleText and priceText turn a plan's fields
 * into column text, and planActions builds the row menu for users who may keep plans. Editing
 * opens the plan's form, while the status switch posts straight to the transition request.
 */
import type { InstallmentPlan } from '#contract/fleet/sales/sales-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { frequencyText } from '#features/instalments/schedule-terms.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction, openForm } from '../../register/openers.ts';
import { fleetData, mayKeep } from '../../register/records.ts';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';

/**
 * A plan with 365 instalments and skipSundays reads "365 ×", the frequency in lower case, then the
 * note about Sundays. A missing count shows a dash.
 */
function scheduleText(plan: InstallmentPlan): string {
  return `${plan.installmentCount ?? '-'} × ${frequencyText(plan).toLowerCase()}${plan.skipSundays ? lang(', no Sundays', ', bila Jumapili') : ''}`;
}

/**
 * The pricing method decides which field is worth showing. A markup plan with markupPercent 25
 * reads "+25% on cash price", and one without a percentage reads "+0%". A method that is neither
 * markup, fixed_installment nor none, including a missing one, is shown as typed per sale.
 */
function priceText({ pricingMethod, markupPercent = 0, installmentAmount }: InstallmentPlan): string {
  if (pricingMethod === 'markup') return `+${markupPercent}% ${lang('on cash price', 'ya bei ya taslimu')}`;
  if (pricingMethod === 'fixed_installment') return `${formatMoney(installmentAmount)} ${lang('each', 'kila moja')}`;
  return pricingMethod === 'none' ? TRADE.cashPrice() : lang('Typed per sale', 'Huandikwa kila mauzo');
}

/**
 * Offers edit and a status switch for one plan. The caller checks mayKeep before asking for these
 * actions, as nothing here does.
 */
function planActions(plan: InstallmentPlan): Action[] {
  // This is the status to move to, not the current one. An active plan gets inactive, and a plan
  // in whatever other state gets active.
  const status = plan.status === 'active' ? 'inactive' : 'active';
  // Nothing is sent until the menu item runs this, though the target status was already fixed when
  // the menu was built.
  const toggle = () =>
    runRequest({
      request: () =>
        fleetData.call('POST /tarvolt360/records/transition', {
          body: { recordType: 'installment_plan', recordId: plan.planId, status },
        }),
      success: lang('Plan updated.', 'Mpango umesasishwa.'),
    });
  // The label is chosen by the target status, so "Activate" appears when the plan is not active
  // now.
  return [
    { label: WORDS.edit(), run: () => openForm('installmentPlan', plan) },
    { label: status === 'active' ? lang('Activate', 'Washa') : lang('Deactivate', 'Zima'), run: toggle },
  ];
}

/**
 * A plan without a category is labelled as any. A missing minimum deposit shows "Default", while a
 * stored 0 is kept apart from it and shows "0%".
 */
export function PaymentPlans() {
  return (
    <RegisterList<'installment_plan'>
      type="installment_plan"
      buttons={[newAction('installmentPlan', lang('Payment plan', 'Mpango wa malipo'))]}
      rowActions={(plan) => (mayKeep('installment_plan') ? planActions(plan) : [])}
      empty={lang(
        'No payment plans yet. Save the schedules you sell on most — e.g. "Boda: 10,000 a day × 365, no Sundays" — and pick them when adding a buyer.',
        'Bado hakuna mipango. Hifadhi ratiba unazotumia zaidi — mf. "Boda: 10,000 kwa siku × 365, bila Jumapili" — na uzichague unapoongeza mnunuzi.',
      )}
      columns={[
        textColumn(TRADE.plan(), (plan) => plan.name, { strong: true }),
        textColumn(lang('For', 'Kwa ajili ya'), (plan) => label(plan.category || 'any')),
        textColumn(lang('Schedule', 'Ratiba'), scheduleText, { phone: 'double' }),
        textColumn(WORDS.price(), priceText, { phone: 'double' }),
        textColumn(lang('Min. deposit', 'Malipo ya awali (angalau)'), ({ minimumDepositPercent: least }) =>
          least == null ? lang('Default', 'Ya kawaida') : `${least}%`,
        ),
        statusColumn(),
      ]}
    />
  );
}
