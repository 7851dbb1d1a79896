/*
 * Shows a finished appraisal and opens the form that records or edits one. `openAppraisal` first
 * fetches the client for a known income, then fills the form from the application, and posts to
 * the same address for a first appraisal and for an edit; an edit also carries a reason.
 * `affordability` is shared by the read-only facts and the form, so repayment capacity and
 * debt-to-income look alike in both. In the form these two figures are worked out again as the
 * officer types.
 */
import { debtToIncome, repaymentCapacity } from '#contract/microfinance/applications/application-rules.ts';
import type { Appraisal, LoanApplication } from '#contract/microfinance/applications/application.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { recommendations, riskGrades } from '#features/microfinance/client-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { withEditReason } from '../ask-reason.tsx';
import { lendingData, products, serverReason } from '../lending-data.ts';
import { clientInFull } from '../names.ts';
import { percent } from '../products/product-words.ts';

/**
 * A function and not a constant, so that the words are looked up in the language in use at each
 * call.
 */
const labels = () => ({
  monthlyIncome: lang('Monthly income', 'Kipato cha mwezi'),
  monthlyDebtPayments: lang('Other repayments a month', 'Marejesho mengine kwa mwezi'),
  cashFlowScore: lang('Cash-flow score', 'Alama ya pesa'),
  recommendedAmount: lang('Recommended amount', 'Kinachopendekezwa'),
  officerRecommendation: lang('Officer recommendation', 'Pendekezo la afisa'),
  riskGrade: lang('Risk grade', 'Hatari'),
});

/**
 * The capacity follows from the income alone. The ratio is passed in because its source differs:
 * the stored one for a saved appraisal, a freshly computed one in the form.
 */
function affordability(monthlyIncome: number, dtiRatio: number | undefined): Fact[] {
  // A limit of 0 or less turns the warning colour off. With a limit of 40, a ratio of 41 is marked
  // as danger, while exactly 40 is not. An unknown ratio counts as 0 here and is never marked.
  const mostDti = policyNumber(tenantSettings.data, 'mfPolicyDtiMax');
  return [
    {
      label: lang('Repayment capacity (computed)', 'Uwezo wa kulipa'),
      value: formatMoney(repaymentCapacity(monthlyIncome)),
    },
    {
      label: lang('Debt-to-income ratio', 'DTI'),
      value: dtiRatio === undefined ? undefined : percent(dtiRatio),
      tone: mostDti > 0 && (dtiRatio ?? 0) > mostDti ? 'danger' : undefined,
    },
  ];
}

/**
 * An application without an income passes 0 to `affordability`, which needs a number, while the
 * income fact itself still gets the missing value.
 */
export function AppraisalFacts({ application }: { application: LoanApplication }) {
  const words = labels();
  const advice = recommendations.look(application.officerRecommendation);
  const risk = riskGrades.look(application.riskGrade);
  return (
    <Facts
      facts={[
        { label: words.officerRecommendation, value: advice.label, tone: advice.tone },
        { label: words.recommendedAmount, value: formatMoney(application.recommendedAmount) },
        { label: words.riskGrade, value: risk.label, tone: risk.tone },
        { label: words.monthlyIncome, value: formatMoney(application.monthlyIncome) },
        ...affordability(application.monthlyIncome ?? 0, application.dtiRatio),
        { label: words.cashFlowScore, value: application.cashFlowScore },
        Boolean(application.appraisalNotes) && { label: WORDS.notes(), value: application.appraisalNotes, wide: true },
      ]}
    />
  );
}

/**
 * The dialog opens only after the client request has ended, because its starting values may need
 * the client's income.
 */
export async function openAppraisal(application: LoanApplication): Promise<void> {
  const { applicationId, applicationNumber, clientId, productId, requestedAmount } = application;
  const client = await forDialog(lendingData.call('GET /mf/clients/:clientId', { bare: true, params: { clientId } }));
  // No answer at all stops here. An answer that reports failure does not: the form then opens
  // without a known income.
  if (!client) return;
  const knownIncome = client.ok ? client.data.monthlyIncome : undefined;
  // The single mapping from a stored application to form values, used for the first fill and
  // handed to `editedRecord` for records that it fetches. An income saved with the application
  // wins over the client's, and 0 is the last resort. The fallbacks use `??`, so a stored 0 is
  // kept: a saved cash-flow score of 0 stays 0 and does not become 50.
  const valuesOf = (stored: LoanApplication) => ({
    monthlyIncome: stored.monthlyIncome ?? knownIncome ?? 0,
    monthlyDebtPayments: stored.monthlyDebtPayments ?? 0,
    cashFlowScore: stored.cashFlowScore ?? 50,
    recommendedAmount: stored.recommendedAmount ?? stored.requestedAmount,
    officerRecommendation: stored.officerRecommendation ?? 'approve',
    riskGrade: stored.riskGrade ?? 'medium',
    appraisalNotes: stored.appraisalNotes ?? '',
    isAppraised: stored.status === 'appraised',
  });
  // `editReason` is optional because a first appraisal is sent without one.
  const send = (body: Appraisal & { editReason?: string }) =>
    lendingData.call('POST /mf/applications/:applicationId/appraise', { bare: true, params: { applicationId }, body });
  // Wraps `send` so that a reason reaches the body together with the values. The first argument
  // names what is being edited.
  const edit = withEditReason(
    lang(`the appraisal of ${applicationNumber}`, `tathmini ya ${applicationNumber}`),
    (body: Appraisal, editReason) => send({ ...body, editReason }),
  );

  void openFormDialog({
    title: lang('Appraisal & Assessment', 'Tathmini'),
    description: dotted(applicationNumber, clientInFull(application), formatMoney(requestedAmount)),
    submitLabel: lang('Save appraisal', 'Hifadhi tathmini'),
    initial: valuesOf(application),
    record: editedRecord(
      (id) => lendingData.call('GET /mf/applications/:applicationId', { bare: true, params: { applicationId: id } }),
      'applicationId',
      application,
      valuesOf,
    ),
    // `isAppraised` only chooses the path and is taken out before sending, since it is not part of
    // the appraisal. It travels with the form values, so it belongs to the same record as the
    // figures being edited.
    submit: ({ isAppraised, ...values }) => (isAppraised ? edit(values) : send(values)),
    success: lang('Appraisal saved!', 'Tathmini imehifadhiwa!'),
    failure: serverReason(),
    body({ fields, values }) {
      const words = labels();
      // Looked up on each drawing of the form, so a product list that arrives later is picked up
      // then.
      const product = products.data?.find((one) => one.productId === productId);
      // No ratio is computed without the product or with an income of 0, the value the form starts
      // from when no income is known. The product and the application take part because the new
      // loan's own repayments depend on them.
      const dtiRatio = product && values.monthlyIncome > 0 ? debtToIncome(product, application, values) : undefined;
      return (
        <>
          <MoneyField label={words.monthlyIncome} required min={1} field={fields.monthlyIncome} />
          <MoneyField label={words.monthlyDebtPayments} field={fields.monthlyDebtPayments} />
          <Facts layout="rows" facts={affordability(values.monthlyIncome, dtiRatio)} />
          <NumberField
            label={words.cashFlowScore}
            suffix="/ 100"
            whole
            min={0}
            max={100}
            field={fields.cashFlowScore}
          />
          <SelectField label={words.riskGrade} options={riskGrades.options()} field={fields.riskGrade} />
          <SelectField
            label={words.officerRecommendation}
            options={recommendations.options()}
            field={fields.officerRecommendation}
          />
          <MoneyField label={words.recommendedAmount} field={fields.recommendedAmount} />
          <TextAreaField label={WORDS.notes()} field={fields.appraisalNotes} />
        </>
      );
    },
  });
}
