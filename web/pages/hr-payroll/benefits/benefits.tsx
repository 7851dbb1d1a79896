/*
 * Shows the benefit plans as cards and the enrolments as a table below them. Both come from the
 * shared lists in the actions module, which also supplies the dialogs behind the buttons. Which
 * button leads depends on the plans: a first plan has to exist before anyone can be enrolled, so
 * creating one is the main action until then.
 */
import { HeartPulse } from 'lucide-preact';
import type { BenefitEnrolment, BenefitPlan } from '#contract/hr-payroll/benefit.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { numberOf } from '#features/hr/people.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import {
  benefitPlans,
  benefitTypes,
  endBenefitEnrol,
  enrolments,
  openEnrolmentDialog,
  openPlanDialog,
} from './benefit-actions.tsx';

/**
 * Typed by the contract's status, so the keys follow the values an enrolment can have. Only the
 * active status is given a tone.
 */
const statuses = vocabulary<BenefitEnrolment['status']>({
  active: ['Active', 'Unaendelea', 'success'],
  ended: ['Ended', 'Umeisha'],
});

/**
 * Appends the per-month suffix after formatting, so the result is display text and can't be used
 * in sums.
 */
const monthly = (amount: number) => formatMoney(amount) + lang('/mo', '/mwezi');

/**
 * Draws one card per plan, or a compact empty message when the list has none. It is rendered
 * inside Loaded, so it receives a list and doesn't deal with loading or failure itself.
 */
function PlanCards({ plans }: { plans: BenefitPlan[] }) {
  if (plans.length === 0)
    return <EmptyState compact>{lang('No benefit plans yet.', 'Bado hakuna mipango ya mafao.')}</EmptyState>;
  return (
    <Grid columns={3}>
      {plans.map((plan) => (
        <Card
          key={plan.planId}
          icon={HeartPulse}
          title={plan.name}
          description={dotted(benefitTypes.label(plan.type), plan.provider)}
        >
          <Facts
            layout="rows"
            facts={[
              { label: lang('Employer: ', 'Mwajiri: '), value: monthly(plan.employerContribution) },
              { label: lang('Employee: ', 'Mfanyakazi: '), value: monthly(plan.employeeContribution) },
            ]}
          />
        </Card>
      ))}
    </Grid>
  );
}

/**
 * Both lists live outside the component, so useFresh is called for each of them when the screen is
 * used, before their data is read.
 */
export function View() {
  useFresh(benefitPlans);
  useFresh(enrolments);
  // Missing data is treated as an empty list here, which keeps the enrol button disabled until
  // plans have arrived.
  const plans = benefitPlans.data ?? [];
  const newPlan = { label: lang('New Plan', 'Mpango Mpya'), run: () => void openPlanDialog() };
  // Disabled without plans because the dialog's plan choice would be empty. The list handed over
  // is the one from this render.
  const enrol = {
    label: lang('Enrol Employee', 'Andikisha Mfanyakazi'),
    disabled: plans.length === 0,
    run: () => void openEnrolmentDialog(plans),
  };
  // Tests the raw data and not the defaulted list, to tell loading from empty. While data is
  // undefined this is false, so the main action is a disabled enrol button; with an empty list it
  // turns true and New Plan takes the lead.
  const hasNoPlans = benefitPlans.data?.length === 0;
  return (
    <Screen
      id="tab-benefits"
      title={lang('Benefits', 'Mafao')}
      mainAction={hasNoPlans ? newPlan : enrol}
      moreActions={[!hasNoPlans && newPlan]}
    >
      <Loaded resource={benefitPlans}>{(all) => <PlanCards plans={all} />}</Loaded>
      <RecordList<BenefitEnrolment>
        source={enrolments}
        rowKey={(enrolment) => enrolment.enrolmentId}
        empty={lang('No enrolments yet', 'Bado hakuna walioandikishwa')}
        columns={[
          textColumn(WORDS.employee(), (enrolment) => enrolment.employeeName, { strong: true, detail: numberOf }),
          textColumn(lang('Plan', 'Mpango'), (enrolment) => enrolment.planName),
          textColumn(WORDS.type(), (enrolment) => benefitTypes.label(enrolment.benefitType)),
          numberColumn(lang('Dependants', 'Wategemezi'), (enrolment) => enrolment.dependants),
          dateColumn(lang('Effective', 'Kuanzia'), (enrolment) => enrolment.effectiveDate),
          badgeColumn(WORDS.status(), (enrolment) => statuses.look(enrolment.status)),
        ]}
        rowActions={(enrolment) => [
          enrolment.status === 'active' && { label: lang('End', 'Sitisha'), run: () => endBenefitEnrol(enrolment) },
        ]}
      />
    </Screen>
  );
}
