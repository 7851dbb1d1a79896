/*
 * Lists the payment plans with their terms and offers to add, edit or delete them. The table reads
 * the shared plans resource, and its cells are worked out from each plan by small text functions.
 * Adding and editing go through the same dialog, told apart by whether a plan is passed; deleting
 * asks for confirmation first.
 */
import { Plus } from 'lucide-preact';
import type { PaymentPlan } from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { frequencyText } from '#features/instalments/schedule-terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { deletePlan, plans } from './instalment-requests.ts';
import { categories, pricingMethods } from './instalment-terms.ts';
import { editPlan } from './plan-dialog.tsx';

/**
 * Joins the count and the frequency, so a weekly plan of 12 instalments starts with "12 ×".
 */
const paysText = (plan: PaymentPlan) => `${plan.installmentCount} × ${frequencyText(plan)}`;

/**
 * Adds the figure that belongs to the pricing method, and for other methods gives the label alone.
 * A markup of 15 ends in "15%", and a missing markup reads "0%" through the default.
 */
function priceText({ pricingMethod, markupPercent = 0, installmentAmount }: PaymentPlan): string {
  const label = pricingMethods.label(pricingMethod);
  if (pricingMethod === 'markup') return `${label} ${markupPercent}%`;
  return pricingMethod === 'fixed_installment' ? `${label} ${formatMoney(installmentAmount)}` : label;
}

/**
 * The message says that existing contracts keep their terms, so that the user does not take the
 * deletion for a change to contracts already made.
 */
function removePlan(plan: PaymentPlan) {
  const message = lang(
    `Delete "${plan.name}"? Contracts made with it keep their terms.`,
    `Futa "${plan.name}"? Mikataba iliyoutumia inabaki na masharti yake.`,
  );
  return runRequest({
    confirm: { message, danger: true },
    // Passed as a function, so that the deletion is not sent before the question has been
    // answered.
    request: () => deletePlan(plan),
    success: lang('Plan deleted.', 'Mpango umefutwa.'),
  });
}

/**
 * Search and paging are switched off, so all plans stand in one list, inactive ones included and
 * marked by their badge. 'any' is not a real category and gets its label here. The deposit test
 * `== null` covers null and undefined alike, so a missing minimum leaves the cell blank while 0
 * shows as "0%".
 */
export function PlanList() {
  // The button wraps `editPlan` in a function of its own; passed directly, it would receive the
  // click event as the plan to edit.
  return (
    <>
      <Notice
        actions={
          <Button icon={Plus} onClick={() => void editPlan()}>
            {lang('New payment plan', 'Mpango mpya')}
          </Button>
        }
      >
        {lang(
          'A plan is a reusable schedule (e.g. "Phones — weekly, 12 weeks"). Pick it on a new contract and the terms fill in; you can still change them for each buyer.',
          'Mpango ni ratiba ya kutumia tena (mf. "Simu — kila wiki, wiki 12"). Uchague kwenye mkataba mpya; bado unaweza kubadilisha kwa kila mnunuzi.',
        )}
      </Notice>
      <RecordList<PaymentPlan>
        label={lang('Plans', 'Mipango')}
        source={plans}
        rowKey={(plan) => plan.planId}
        search={false}
        paged={false}
        columns={[
          textColumn(lang('Plan', 'Mpango'), (plan) => plan.name, { strong: true, detail: (plan) => plan.notes }),
          textColumn(lang('For', 'Kwa'), ({ category }) =>
            category === 'any' ? lang('Any', 'Yoyote') : categories.label(category),
          ),
          textColumn(lang('Pays', 'Malipo'), paysText),
          textColumn(WORDS.price(), priceText),
          textColumn(lang('Min. deposit', 'Awali chini'), ({ minimumDepositPercent: percent }) =>
            percent == null ? '' : `${percent}%`,
          ),
          badgeColumn(WORDS.status(), ({ status }) =>
            status === 'active'
              ? { label: lang('Active', 'Hai'), tone: 'success' }
              : { label: lang('Inactive', 'Imezimwa') },
          ),
        ]}
        rowActions={(plan) => [
          { label: WORDS.edit(), run: () => void editPlan(plan) },
          { label: WORDS.delete(), danger: true, run: () => removePlan(plan) },
        ]}
        empty={lang('No payment plans yet.', 'Hakuna mpango bado.')}
      />
    </>
  );
}
