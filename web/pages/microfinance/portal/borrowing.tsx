/*
 * Shows a borrower a loan calculator and an application form, both drawn beside the terms of the
 * chosen product. The two forms share their product, amount and duration fields, and `WithTerms`
 * takes the current values to draw the estimate and the summary as they change. The estimate is
 * calculated in the page from the offered product, while an application is sent to the server and
 * its reply kept in a signal for the notice above the form. Products are looked up by id in
 * `offeredProducts`.
 */
import { signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { installmentCount, MOST_INSTALLMENTS, repaymentPlan } from '#contract/microfinance/loans/loan-schedule.ts';
import type { OfferedProduct } from '#contract/microfinance/portal/borrower-portal-requests.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { askOnce } from '#core/saves/save.ts';
import { borrower, borrowerData, offeredProducts, reasonOr } from '#features/microfinance/borrower/borrower-data.ts';
import { BORROWER_WORDS } from '#features/microfinance/borrower/borrower-words.ts';
import { durationUnits, frequencies, statusLook, termInWords } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Fields } from '#ui/form/field.ts';
import { keepForm } from '#ui/form/form-draft.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';

/**
 * Zero and the empty text stand for an answer not yet given, which is what the estimate's guard
 * and the application's validation test for.
 */
const NOTHING_ASKED = { productId: '', amount: 0, duration: 0 };

type Asked = typeof NOTHING_ASKED;

const productOf = ({ productId }: { productId: string }) =>
  offeredProducts.data?.find((product) => product.productId === productId);
/**
 * Months serve both before a product is chosen and for a product that names no unit, so the field
 * label, the ranges and the estimate agree.
 */
const unitOf = (product: OfferedProduct | undefined) => product?.durationUnit ?? 'months';
const amountRange = ({ minAmount, maxAmount }: OfferedProduct) =>
  `${formatMoney(minAmount)} - ${formatMoney(maxAmount)}`;
const durationRange = (product: OfferedProduct) =>
  termInWords(`${product.minDuration} - ${product.maxDuration}`, unitOf(product));
const processingFee = () => lang('Processing Fee', 'Ada');

function interestTerms({ interestRatePerAnnum, interestMethod }: OfferedProduct): string {
  // A method other than `declining_balance` reads as flat rate. `Estimate` applies the same rule,
  // so the wording and the figures match.
  const method =
    interestMethod === 'declining_balance'
      ? lang('Reducing Balance', 'Salio Linalopungua')
      : lang('Flat Rate', 'Kiwango Sawa');
  return `${interestRatePerAnnum}% ${lang('p.a.', 'kwa mwaka')} (${method})`;
}

/** Stands beside the form on a wide page until one is chosen. */
function ProductsOnOffer() {
  return (
    <Card title={lang('Loans on offer', 'Mikopo inayotolewa')}>
      <ItemList>
        {(offeredProducts.data ?? []).map((product) => (
          <Item
            key={product.productId}
            title={product.name}
            detail={dotted(amountRange(product), durationRange(product), interestTerms(product))}
          />
        ))}
      </ItemList>
    </Card>
  );
}

function ProductSummary(product: OfferedProduct) {
  // A missing fee counts as 0, and a fee that is not `flat` is shown as a percentage: 2 reads as
  // 2%.
  const fee = product.processingFeeValue ?? 0;
  return (
    <Card title={product.name}>
      <Facts
        layout="rows"
        facts={[
          { label: WORDS.amount(), value: amountRange(product) },
          { label: BORROWER_WORDS.duration(), value: durationRange(product) },
          { label: BORROWER_WORDS.interest(), value: interestTerms(product) },
          { label: lang('Frequency', 'Mzunguko'), value: frequencies.label(product.repaymentFrequency) },
          { label: processingFee(), value: product.processingFeeType === 'flat' ? formatMoney(fee) : `${fee}%` },
        ]}
      />
    </Card>
  );
}

function Estimate({ product, amount, duration }: Asked & { product: OfferedProduct }) {
  const durationUnit = unitOf(product);
  // Nothing is estimated until both figures are above zero. The instalment count comes last, so it
  // is not worked out for a zero duration, and it comes before the plan, so a very long term does
  // not build more rows than `MOST_INSTALLMENTS`. A term of exactly that many is still estimated.
  if (
    amount <= 0 ||
    duration <= 0 ||
    installmentCount(duration, durationUnit, product.repaymentFrequency) > MOST_INSTALLMENTS
  )
    return null;
  const interestMethod = product.interestMethod === 'declining_balance' ? 'declining_balance' : 'flat_rate';
  // The narrowed method follows the spread, so it replaces the product's own. The schedule is
  // counted from today, as the form asks for no start date.
  const plan = repaymentPlan({ ...product, interestMethod }, { amount, duration, durationUnit, startDate: today() });
  return (
    <Card
      title={lang('Estimate', 'Makadirio')}
      description={lang('Your lender confirms the final terms.', 'Taasisi itathibitisha masharti ya mwisho.')}
    >
      <Facts
        layout="rows"
        facts={[
          {
            label: lang('Instalments', 'Marejesho'),
            value: `${plan.installments.length} × ${formatMoney(plan.installmentAmount)}`,
          },
          { label: BORROWER_WORDS.interest(), value: formatMoney(plan.totalInterest) },
          { label: processingFee(), value: formatMoney(plan.processingFee) },
          { label: lang('You receive', 'Utapokea'), value: formatMoney(plan.received) },
          { label: lang('Total to repay', 'Jumla ya kulipa'), value: formatMoney(plan.totalRepayable), strong: true },
        ]}
      />
    </Card>
  );
}

/**
 * Both forms use these fields. Only the calculator passes `onProduct`, so choosing a product there
 * fills in figures, while in the application the typed figures stay.
 */
function TermFields({ fields, onProduct }: { fields: Fields<Asked>; onProduct?: (productId: string) => void }) {
  const options = (offeredProducts.data ?? []).map((product) => ({
    value: product.productId,
    label: `${product.name} (${amountRange(product)})`,
  }));
  const unit = durationUnits.label(unitOf(productOf({ productId: fields.productId.value })));
  return (
    <>
      <SelectField<string>
        label={WORDS.product()}
        placeholder={lang('Select Product', 'Chagua Bidhaa')}
        wide
        options={options}
        field={fields.productId}
        onChange={onProduct}
      />
      <MoneyField label={WORDS.amount()} whole field={fields.amount} />
      <NumberField label={`${BORROWER_WORDS.duration()} (${unit})`} whole min={0} field={fields.duration} />
    </>
  );
}

/** A form, and beside it what its choices come to. */
function WithTerms({ asked, children }: { asked: Asked; children: ComponentChildren }) {
  // Looked up from the current form values on each render, so choosing another product replaces
  // both cards, and with none chosen a wide page shows the list of offers.
  const product = productOf(asked);
  return (
    <Loaded resource={offeredProducts}>
      {() => (
        <Grid align="start">
          {children}
          {product ? (
            <Stack>
              <Estimate {...asked} product={product} />
              <ProductSummary {...product} />
            </Stack>
          ) : (
            !isPhoneLayout.value && <ProductsOnOffer />
          )}
        </Grid>
      )}
    </Loaded>
  );
}

export function LoanEstimate() {
  // The form only holds values for the estimate; it has no submit button, and its submit does
  // nothing.
  const form = useForm({ initial: NOTHING_ASKED, submit: () => undefined });
  function preset(productId: string) {
    const product = productOf({ productId });
    // The least amount and duration are filled in so that an estimate can show at once. A product
    // from 50,000 over 3 months sets 50,000 and 3, in place of whatever was typed before.
    if (product) form.set({ amount: product.minAmount, duration: product.minDuration });
  }
  return (
    <WithTerms asked={form.values}>
      <Card title={lang('Loan calculator', 'Kikokotoo cha mkopo')}>
        <FormGrid>
          <TermFields fields={form.fields} onProduct={preset} />
        </FormGrid>
      </Card>
    </WithTerms>
  );
}

const NEW_APPLICATION = { ...NOTHING_ASKED, purpose: '' };
/**
 * Held outside the component, so the notice is still there when the borrower leaves the form and
 * comes back, until another application replaces it or the page is reloaded.
 */
const submitted = signal<ReplyOf<'POST /mf/client-portal/apply'> | undefined>(undefined);

function Submitted() {
  if (!submitted.value) return null;
  return (
    <Notice tone="success" title={lang('Application Submitted!', 'Maombi Yamewasilishwa!')}>
      <div>
        {lang('Application Number', 'Namba ya Maombi')}: <strong>{submitted.value.applicationNumber}</strong>
      </div>
      <div>{`${WORDS.status()}: ${statusLook(submitted.value.status).label}`}</div>
      <div>{lang('Your loan officer will review your application.', 'Afisa wako wa mikopo atakagua maombi yako.')}</div>
    </Notice>
  );
}

export function LoanApplicationForm() {
  const form = useForm({
    initial: NEW_APPLICATION,
    // Gives false when the form may be sent, or else the message. A zero amount or duration and a
    // purpose of spaces alone count as not filled in.
    validate: ({ productId, amount, duration, purpose }) =>
      !(productId && amount && duration && purpose.trim()) &&
      lang('Please fill in all fields', 'Tafadhali jaza sehemu zote'),
    submit({ productId, amount, duration, purpose }) {
      const body = { productId, requestedAmount: amount, duration, purpose: purpose.trim() };
      // A borrower cannot correct an application, but make another.
      return askOnce(() => borrowerData.call('POST /mf/client-portal/apply', { body }));
    },
    onSaved(application) {
      submitted.value = application;
      form.reset(NEW_APPLICATION);
    },
    failure: reasonOr(lang('Application failed', 'Maombi yameshindikana')),
  });
  const { clientId = '' } = borrower.data ?? {};
  // The draft is kept under the borrower's own id, for example `loan-application:C7`, so one
  // borrower's text is not put into another's form. When the id changes, as when the borrower's
  // data arrives after the first render, the old keeping is stopped and a new one starts.
  useLayoutEffect(() => keepForm(form, `loan-application:${clientId}`).stop, [clientId]);
  return (
    <>
      <Submitted />
      <WithTerms asked={form.values}>
        <Card title={lang('Apply for a loan', 'Omba mkopo')}>
          <Form
            form={form}
            footer={<SubmitButton of={form}>{lang('Submit application', 'Wasilisha ombi')}</SubmitButton>}
          >
            <TermFields fields={form.fields} />
            <TextAreaField
              label={lang('What is the loan for?', 'Mkopo ni wa nini?')}
              rows={2}
              wide
              field={form.fields.purpose}
            />
          </Form>
        </Card>
      </WithTerms>
    </>
  );
}
