/*
 * Works out a repayment plan in the browser from terms the user types or takes over from a loan
 * product. All inputs live in one module-level signal: the form fields are bound to it, choosing a
 * product overwrites part of it, and the page reads it to compute the plan afresh. The plan then
 * feeds the summary cards and the schedule table. When the terms cannot give a plan, the cards get
 * no values and a hint stands in for the table.
 */
import { signal } from '@preact/signals';
import { Calculator } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import {
  installmentCount,
  type LoanAsk,
  MOST_INSTALLMENTS,
  type PlannedInstallment,
  type Pricing,
  repaymentPlan,
  type RepaymentPlan,
} from '#contract/microfinance/loans/loan-schedule.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { durationUnits, frequencies, interestMethods } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf } from '#ui/form/field.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { products } from '../lending-data.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';

/**
 * Joins what is asked for with the pricing, and makes every pricing field required and non-null,
 * so that each form field has a value to show. An optional field added to Pricing must therefore
 * get a starting value in the signal below.
 */
type Inputs = LoanAsk & { [Name in keyof Pricing]-?: NonNullable<Pricing[Name]> } & { productId: string };

/** Kept while the page is open, so that a look at another section loses nothing. */
const inputs = signal<Inputs>({
  productId: '',
  amount: 1_000_000,
  duration: 6,
  durationUnit: 'months',
  startDate: today(),
  interestRatePerAnnum: 36,
  interestMethod: 'declining_balance',
  repaymentFrequency: 'monthly',
  processingFeeType: 'percentage',
  processingFeeValue: 0,
  feeCollectionMethod: 'upfront',
});
/**
 * Built once beside the signal, so the fields in TermsCard and the plan in View work on the same
 * state.
 */
const fields = fieldsOf(inputs);

/**
 * Copies the pricing of a product over the current inputs. Amount, duration, start date and
 * productId are kept, so a user can compare products for the same loan. With no product, as when
 * "Own terms" is chosen, nothing changes and the last terms stay as a starting point for editing.
 */
function takePricing(product: LoanProduct | undefined): void {
  if (!product) return;
  // These four are taken as they are. The three fee settings may be missing on a product and fall
  // back to a percentage fee of 0 taken upfront; without the fallbacks the non-null promise of
  // Inputs would break, or a fee from the product chosen before would linger.
  const { interestRatePerAnnum, interestMethod, repaymentFrequency, durationUnit } = product;
  inputs.value = {
    ...inputs.value,
    interestRatePerAnnum,
    interestMethod,
    repaymentFrequency,
    durationUnit,
    processingFeeType: product.processingFeeType ?? 'percentage',
    processingFeeValue: product.processingFeeValue ?? 0,
    feeCollectionMethod: product.feeCollectionMethod ?? 'upfront',
  };
}

/**
 * Product choice only fills in the other fields, which stay editable afterwards. A changed rate
 * does not reset productId, so the product shown says where the terms came from and not that they
 * still match it.
 */
function TermsCard() {
  // Inactive products are not offered. Until the products have arrived the list is empty and the
  // select holds just "Own terms", so the calculator works without them.
  const offered = products.data?.filter(({ isActive }) => isActive) ?? [];
  return (
    <Card>
      <FormGrid columns={4}>
        <SelectField
          label={WORDS.product()}
          field={fields.productId}
          options={[
            { value: '', label: lang('Own terms', 'Masharti yako') },
            ...offered.map(({ productId, name }) => ({ value: productId, label: name })),
          ]}
          onChange={(chosen) => takePricing(offered.find(({ productId }) => productId === chosen))}
        />
        <MoneyField label={WORDS.amount()} field={fields.amount} />
        <NumberField label={lang('Term', 'Muda')} field={fields.duration} min={1} whole />
        <SelectField
          label={lang('Counted in', 'Kipimo')}
          field={fields.durationUnit}
          options={durationUnits.options()}
        />
        <NumberField
          label={lang('Interest a year', 'Riba kwa mwaka')}
          field={fields.interestRatePerAnnum}
          min={0}
          suffix="%"
        />
        <SelectField label={WORDS.method()} field={fields.interestMethod} options={interestMethods.options()} />
        <SelectField
          label={lang('Repaid', 'Marejesho')}
          field={fields.repaymentFrequency}
          options={frequencies.options()}
        />
        <DateField id="calc-date" label={lang('Paid out on', 'Tarehe ya kutolewa')} field={fields.startDate} />
        <NumberField
          label={lang('Processing fee', 'Ada ya maombi')}
          field={fields.processingFeeValue}
          min={0}
          suffix={fields.processingFeeType.value === 'flat' ? 'TSh' : '%'}
        />
        <SelectField
          label={lang('Fee as', 'Aina ya ada')}
          field={fields.processingFeeType}
          options={[
            { value: 'percentage', label: lang('Percent of the loan', 'Asilimia ya mkopo') },
            { value: 'flat', label: lang('Fixed amount', 'Kiasi kisichobadilika') },
          ]}
        />
        <SelectField
          label={lang('Fee taken', 'Ada inakatwa')}
          field={fields.feeCollectionMethod}
          options={[
            { value: 'upfront', label: lang('From the payout', 'Wakati wa kutoa') },
            { value: 'amortized', label: lang('With the instalments', 'Kwenye marejesho') },
          ]}
        />
      </FormGrid>
    </Card>
  );
}

/**
 * Takes an undefined plan as well: each value is then undefined while the cards keep their place,
 * so the page does not jump as the terms become workable or stop being so.
 */
function Outcome({ plan }: { plan: RepaymentPlan | undefined }) {
  // The cost card adds interest and processing fee: 90,000 of interest and a fee of 10,000 show as
  // 100,000. The total card reads totalRepayable from the plan and is not the product of the count
  // and the instalment shown on the first card.
  return (
    <KpiStrip>
      <KpiCard
        tone="accent"
        label={lang('Repays', 'Rejesho')}
        value={plan && `${plan.installments.length} × ${formatMoney(plan.installmentAmount)}`}
      />
      <KpiCard
        tone="info"
        label={lang('Client receives', 'Mteja anapokea')}
        value={plan && formatMoney(plan.received)}
      />
      <KpiCard
        tone="highlight"
        label={lang('Interest and fees', 'Riba na ada')}
        value={plan && formatMoney(plan.totalInterest + plan.processingFee)}
      />
      <KpiCard label={lang('Total to repay', 'Jumla ya kurejesha')} value={plan && formatMoney(plan.totalRepayable)} />
    </KpiStrip>
  );
}

/**
 * Rows are keyed by due date, which relies on no two instalments of a plan falling on the same
 * day.
 */
function Schedule({ installments }: Pick<RepaymentPlan, 'installments'>) {
  // The fees column appears only if at least one instalment carries a fee: fees of 0, 0 and 0 give
  // false in its place, while 0, 0 and 500 bring the column in for all rows. The balance column
  // has no total, since adding up running balances would mean nothing.
  return (
    <RecordList<PlannedInstallment>
      source={installments}
      rowKey={({ dueDate }) => dueDate}
      search={false}
      columns={[
        textColumn('#', (line) => line.installmentNumber, { phone: 'hidden', saidElsewhere: () => true }),
        dateColumn(LOAN_WORDS.dueDate(), (line) => line.dueDate, { phone: 'title' }),
        amountColumn(LOAN_WORDS.principal(), (line) => line.principal, { total: true }),
        amountColumn(LOAN_WORDS.interest(), (line) => line.interest, { total: true }),
        installments.some(({ fees }) => fees > 0) &&
          amountColumn(LOAN_WORDS.fees(), (line) => line.fees, { total: true }),
        amountColumn(WORDS.total(), (line) => line.total, { total: true, strong: true, phone: 'status' }),
        amountColumn(WORDS.balance(), (line) => line.balance),
      ]}
    />
  );
}

/**
 * Reading the signal during render subscribes the page to it, so an edit in TermsCard leads to a
 * new plan without any submit step.
 */
export function View() {
  const terms = inputs.value;
  // Counted before planning, so that a term with too many instalments is turned away without
  // building its schedule.
  const count = installmentCount(terms.duration, terms.durationUnit, terms.repaymentFrequency);
  // Amount and duration must be above zero and the date must be filled in. A count equal to
  // MOST_INSTALLMENTS is still accepted, in line with the "at most" in the hint below.
  const isWorkable = terms.amount > 0 && terms.duration > 0 && count <= MOST_INSTALLMENTS && terms.startDate !== '';
  // The same object is passed twice because Inputs covers both parameters: the loan asked for and
  // its pricing.
  const plan = isWorkable ? repaymentPlan(terms, terms) : undefined;
  return (
    <Screen title={lang('Calculator', 'Kikokotoo')}>
      <Outcome plan={plan} />
      <TermsCard />
      {plan ? (
        <Schedule installments={plan.installments} />
      ) : (
        <EmptyState icon={Calculator}>
          {lang(
            `Enter an amount, a date and a term of at most ${MOST_INSTALLMENTS} instalments.`,
            `Weka kiasi, tarehe na muda usiozidi awamu ${MOST_INSTALLMENTS}.`,
          )}
        </EmptyState>
      )}
    </Screen>
  );
}
