/*
 * Lists the referrer's payout methods and offers a form for adding another. The saved methods come
 * in as a prop from the dashboard, while the form keeps its own state and posts through the shared
 * referral data. A method is either a mobile wallet or a bank account; that choice decides which
 * fields are shown, what is checked and what is sent. One method carries the default mark, and a
 * row without it has a button to take it over.
 */
import { isValidTzPhone, normalizePhone } from '#contract/phone-number.ts';
import type { PayoutMethod } from '#contract/referrals/referral-requests.ts';
import { lang } from '#core/language.ts';
import { askOnce } from '#core/saves/save.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Grid } from '#ui/screen/layout.tsx';
import { referralData } from '../referrer-session.ts';

/**
 * The values are the channel codes that are sent when saving, and the labels are only for display.
 * 'bank' is added in the form itself, since its label depends on the language and it needs other
 * fields.
 */
const WALLETS = [
  { value: 'mpesa', label: 'M-Pesa' },
  { value: 'tigopesa', label: 'Mixx by Yas' },
  { value: 'airtel', label: 'Airtel Money' },
  { value: 'halopesa', label: 'HaloPesa' },
];
const BANKS = [
  'CRDB',
  'NMB',
  'NBC',
  'Absa',
  'Azania',
  'DTB',
  'Equity',
  'Exim',
  'KCB',
  'PBZ',
  'Stanbic',
  'Standard Chartered',
  'TCB',
];
/**
 * Holds the fields of both kinds of method at once, so a switch of channel never meets a missing
 * value. The channel and the bank have to be values from the lists above, because the select
 * fields start on them. A new method is the default one unless the user unticks it.
 */
const BLANK = {
  channel: 'mpesa',
  phone: '',
  accountNumber: '',
  accountName: '',
  bankName: 'CRDB',
  bankBranch: '',
  isDefault: true,
};

/**
 * Used for the hint and for the saved number alike, so the user sees beforehand exactly what will
 * be sent.
 */
const storedPhone = (typed: string) => `+${normalizePhone(typed)}`;

/**
 * Sends only the account details that fit the chosen channel. Bank fields filled in before a
 * switch to a wallet are dropped here, and so is a phone number typed before a switch to the bank.
 * A branch of nothing but spaces becomes undefined and is left out of the JSON body.
 */
function saveMethod({ channel, phone, accountNumber, accountName, bankName, bankBranch, isDefault }: typeof BLANK) {
  const account =
    channel === 'bank'
      ? { accountNumber: accountNumber.trim(), bankName, bankBranch: bankBranch.trim() || undefined }
      : { accountNumber: storedPhone(phone) };
  const body = { channel, accountName: accountName.trim(), isDefault, ...account };
  // A corrected number is another method, and the default in place of the first.
  return askOnce(() => referralData.call('POST /referrals/me/payout-methods', { body }));
}

/**
 * Gives feedback while typing: nothing for an empty field, the number as it will be stored once it
 * is valid, and the accepted forms until then.
 */
function phoneHint(typed: string) {
  if (!typed) return undefined;
  if (isValidTzPhone(typed)) return <Text tone="success">✓ {storedPhone(typed)}</Text>;
  return (
    <Text tone="danger">
      {lang(
        'Enter a valid Tanzania mobile (07xx…, 6xx…, +255…)',
        'Andika namba sahihi ya Tanzania (07xx…, 6xx…, +255…)',
      )}
    </Text>
  );
}

function MethodForm() {
  const form = useForm({
    initial: BLANK,
    // Returns false when all is well and the message when it isn't. A bank account passes at once,
    // so a half-typed phone number left behind in the hidden field can't block it. An empty phone
    // on a wallet channel is caught here, since that field isn't marked required.
    validate: ({ channel, phone }) =>
      channel !== 'bank' &&
      !isValidTzPhone(phone) &&
      lang(
        'Enter a valid Tanzania mobile number (e.g. 0712345678 or +255712345678).',
        'Andika namba sahihi ya simu ya Tanzania (mf. 0712345678 au +255712345678).',
      ),
    submit: saveMethod,
    failure: lang('Could not save', 'Imeshindwa kuhifadhi'),
    onSaved() {
      toast(lang('Payout method saved', 'Njia ya malipo imehifadhiwa'));
      // Goes back to BLANK as a whole, channel and default tick included, so the next method
      // starts from scratch and the saved account details don't stay on the screen.
      form.reset(BLANK);
    },
  });
  // The signal is read inside the callback, so the guard learns the state at the moment it asks
  // and not the one at the last render.
  useUnsavedGuard(() => form.dirty.value);
  // The fields are bound to the inputs, while the values drive what is drawn: the channel picks
  // the set of inputs, and the phone feeds the hint.
  const { fields, values } = form;
  const accountNumber = lang('Account number', 'Namba ya akaunti');
  return (
    <Card title={lang('Add a payout method', 'Ongeza njia ya malipo')}>
      <Form
        form={form}
        columns={1}
        footer={
          <SubmitButton of={form} busyLabel={lang('Saving…', 'Inahifadhi…')}>
            {lang('Save payout method', 'Hifadhi njia ya malipo')}
          </SubmitButton>
        }
      >
        <SelectField
          label={lang('Channel', 'Njia')}
          field={fields.channel}
          options={[...WALLETS, { value: 'bank', label: lang('Bank account', 'Akaunti ya benki') }]}
        />
        {values.channel === 'bank' ? (
          <>
            <SelectField label={lang('Bank', 'Benki')} field={fields.bankName} options={BANKS} />
            <TextField label={lang('Branch', 'Tawi')} field={fields.bankBranch} />
            <TextField
              label={accountNumber}
              placeholder={accountNumber}
              inputMode="numeric"
              field={fields.accountNumber}
              required
            />
          </>
        ) : (
          <TextField
            label={lang('Mobile number', 'Namba ya simu')}
            type="tel"
            placeholder="+2557…"
            hint={phoneHint(values.phone)}
            field={fields.phone}
          />
        )}
        <TextField label={lang('Account name', 'Jina la akaunti')} field={fields.accountName} required />
        <CheckboxField label={lang('Send my payouts here', 'Nitumie malipo hapa')} field={fields.isDefault} />
      </Form>
    </Card>
  );
}

function MethodRow({
  payoutMethodId,
  channel,
  accountName,
  accountNumber,
  bankName,
  bankBranch,
  isDefault,
}: PayoutMethod) {
  // An absent branch is filtered out before joining, so no dash is left hanging: NMB without a
  // branch reads "NMB", and with the branch Kariakoo "NMB — Kariakoo". A wallet shows its code in
  // capitals, so 'mpesa' reads "MPESA".
  const where = channel === 'bank' ? [bankName, bankBranch].filter(Boolean).join(' — ') : channel.toUpperCase();
  // Sends just the id in the path and no body. The row changes nothing by itself: its badge
  // follows the isDefault that comes with the methods.
  const makeDefault = () =>
    runRequest({
      request: () =>
        referralData.call('POST /referrals/me/payout-methods/:payoutMethodId/default', { params: { payoutMethodId } }),
    });
  const trailing = isDefault ? (
    <Badge tone="success">{lang('★ default', '★ kuu')}</Badge>
  ) : (
    <Button size="small" onClick={makeDefault}>
      {lang('Make default', 'Fanya iwe kuu')}
    </Button>
  );
  return <Item title={accountName} detail={`${where} • ${accountNumber}`} trailing={trailing} />;
}

/**
 * Infinity lifts the limit of the short list, so every method stays in view, and the key on the id
 * ties each row to its method when the order changes.
 */
export function PayoutMethods({ methods }: { methods: PayoutMethod[] }) {
  return (
    <Grid align="start">
      <Card title={lang('Your payout methods', 'Njia zako za malipo')}>
        <ShortList
          most={Infinity}
          empty={lang(
            'No payout method yet — add one below to receive your earnings.',
            'Hakuna njia bado — ongeza chini.',
          )}
        >
          {methods.map((method) => (
            <MethodRow key={method.payoutMethodId} {...method} />
          ))}
        </ShortList>
      </Card>
      <MethodForm />
    </Grid>
  );
}
