/*
 * Records money that moved between two of the company's own accounts, in the same currency or
 * across shillings and a foreign one. The form holds both sides as one exchange value, and the
 * same value feeds the live rate hint, the validation and the request. Validation shares its
 * currency rule with the hint, so the message seen while typing is also the one that stops the
 * save. After a save the form starts again from a blank exchange.
 */
import { useMemo } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import type { ExchangeInput } from '#contract/ledger/ledger-input.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf, type Field } from '#ui/form/field.ts';
import { FieldSet, FormGrid } from '#ui/form/form-layout.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { accountingData } from '../accounting-api.ts';
import { AccountField } from '../chart/account-field.tsx';
import { exchangeRateHint, foreignSwapRefusal } from './exchange-hint.ts';

/**
 * Two foreign currencies can be picked here, one on each side. The pair is refused in
 * exchangeProblem, not by narrowing these options.
 */
const CURRENCIES = [BASE_CURRENCY, 'USD', 'EUR', 'GBP', 'KES'];

/**
 * Builds a new value at each call, so the date is the day of the call.
 */
function blankExchange(): ExchangeInput {
  // Both sides start as this one object, so code that edits an exchange has to replace a side.
  // Writing into it would change the other side too.
  const side = { accountId: '', amount: 0, currencyCode: BASE_CURRENCY };
  return { from: side, to: side, date: today(), party: '', note: '' };
}

/**
 * Returns the text to show, or false when the two sides fit together. Two equal currencies with
 * different amounts pass: 20,000 TZS out and 19,500 TZS in brings up a notice from the hint but
 * does not stop the save.
 */
function exchangeProblem({ from, to }: ExchangeInput): string | false {
  // Two untouched sides both have an empty account id and would count as equal, so the comparison
  // waits until an account is chosen. The required account fields deal with the empty ones.
  if (from.accountId && from.accountId === to.accountId)
    return lang('Choose two different accounts.', 'Chagua akaunti mbili tofauti.');
  return foreignSwapRefusal(from, to);
}

/**
 * Sends both sides as entered, with the book rate known in the browser at that moment.
 */
function postCurrencyExchange(exchange: ExchangeInput) {
  // A rate of zero becomes undefined, so the request never states zero as the book rate.
  const bookRate = rateFor(exchange.from.currencyCode) || undefined;
  return accountingData.call('POST /accounting/currency-exchanges', { body: { ...exchange, bookRate } });
}

/**
 * The id is a prefix: the account, amount and currency inputs add their own endings to it, so it
 * must differ between the two sides.
 */
interface SideProps {
  id: string;
  legend: string;
  accountLabel: string;
  field: Field<ExchangeInput['from']>;
}

/**
 * One half of the exchange. Its field covers the whole side, and fieldsOf splits it into the
 * account, amount and currency that the inputs bind to. The account picker offers assets that are
 * not archived.
 */
function Side({ id, legend, accountLabel, field }: SideProps) {
  // Keeps the same three sub-fields between renders for as long as the parent field stays the
  // same.
  const { accountId, amount, currencyCode } = useMemo(() => fieldsOf(field), [field]);
  return (
    <div>
      <FieldSet legend={legend}>
        <AccountField
          id={`${id}_acct`}
          label={accountLabel}
          placeholder={lang('Select an account…', 'Chagua akaunti…')}
          field={accountId}
          holds="accountId"
          scope="cash"
          base={1100}
          offers={({ category, status }) => category === 'asset' && status !== 'archived'}
          required
          wide
        />
        <NumberField id={`${id}_amt`} label={WORDS.amount()} placeholder="0.00" field={amount} min={0} required />
        <SelectField id={`${id}_cur`} label={WORDS.currency()} field={currencyCode} options={CURRENCIES} />
      </FieldSet>
    </div>
  );
}

/**
 * Ties the form state to the two sides, the hint and the footer button. The button sits in the
 * footer and is given the form through its own prop.
 */
export function ExchangeForm() {
  const form = useForm({
    initial: blankExchange(),
    validate: exchangeProblem,
    submit: postCurrencyExchange,
    // A second blank is built here instead of reusing the first, so a page left open past midnight
    // gets the new date.
    onSaved() {
      form.reset(blankExchange());
      toast(lang('Exchange recorded.', 'Ubadilishaji umerekodiwa.'));
    },
  });
  // Passed as a function, so the guard can read the dirty state when it needs it and is not tied
  // to the value at this render.
  useUnsavedGuard(() => form.dirty.value);
  const { fields, values } = form;
  // Worked out again at each render from the current values. It is an empty string while either
  // amount is missing, and then no notice is shown.
  const hint = exchangeRateHint(values.from, values.to);

  const footer = (
    <Row gap="medium">
      <SubmitButton id="ex_post_btn" of={form}>
        {lang('Record exchange', 'Rekodi ubadilishaji')}
      </SubmitButton>
      <Text tone="neutral" size="small">
        {lang(
          'Posts one balanced journal. A commission the bureau charged separately belongs in Bank Charges, not here — the spread between the two amounts is already the cost of the deal.',
          'Huingiza jarida moja linalolingana. Kamisheni iliyotozwa pembeni iwekwe kwenye Gharama za Benki, si hapa — tofauti kati ya viwango hivi viwili tayari ndiyo gharama ya muamala.',
        )}
      </Text>
    </Row>
  );

  return (
    <Card
      title={lang('Record an exchange', 'Rekodi ubadilishaji')}
      description={lang(
        'Money you changed from one currency to another, or moved between your own accounts. No customer is involved and nothing is earned or spent — the money is still yours, it is just held somewhere else now. Use this for a trip to the bureau de change, a bank FX deal, or moving cash into the bank.',
        'Fedha ulizobadilisha kutoka sarafu moja kwenda nyingine, au ulizohamisha kati ya akaunti zako. Hakuna mteja anayehusika wala mapato au matumizi — fedha bado ni zako, zimehifadhiwa tu mahali pengine. Tumia hii kwa duka la kubadilisha fedha, ubadilishaji benki, au kuweka taslimu benki.',
      )}
    >
      <Form form={form} columns={1} messageId="ex_err" footer={footer}>
        <Grid gap="large">
          <Side
            id="ex_from"
            legend={lang('Money left', 'Fedha zilizotoka')}
            accountLabel={lang('From account', 'Kutoka akaunti')}
            field={fields.from}
          />
          <Side
            id="ex_to"
            legend={lang('Money arrived', 'Fedha zilizofika')}
            accountLabel={lang('To account', 'Kwenda akaunti')}
            field={fields.to}
          />
        </Grid>
        {hint && <Notice id="ex_rate_hint">{hint}</Notice>}
        <FormGrid columns={3}>
          <DateField id="ex_date" label={WORDS.date()} field={fields.date} required />
          <TextField
            id="ex_party"
            label={lang('Who you changed it with (optional)', 'Ulibadilisha na nani (si lazima)')}
            placeholder="Kariakoo Bureau de Change"
            field={fields.party}
          />
          <TextField
            id="ex_note"
            label={lang('Note (optional)', 'Dokezo (si lazima)')}
            placeholder={lang('Reference or note', 'Kumbukumbu au dokezo')}
            field={fields.note}
          />
        </FormGrid>
      </Form>
    </Card>
  );
}
