/*
 * Builds the public page on which a guest reports a pledge or a payment for an event. The token in
 * the page's address selects the event: without one, or when the server answers 404, the guest
 * sees a closed-link notice. Otherwise the event loads and its form appears, posts to the same
 * token and gives way to a thank-you text. Both kinds share this path and differ in their wording
 * and in the payment fields.
 */
import type { ComponentType } from 'preact';
import { useLayoutEffect, useState } from 'preact/hooks';
import { isReachablePhone } from '#contract/phone-number.ts';
import type { NewClaim, PublicEvent } from '#contract/solvane/event-requests.ts';
import { methodName, PAYMENT_METHODS } from '#contract/solvane/payment.ts';
import { dotted } from '#core/dotted.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { keepForm } from '#ui/form/form-draft.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { SwahiliPage } from './swahili-page.tsx';

type Kind = NewClaim['kind'];

/**
 * The minimum given to the amount field, for pledges and payments alike.
 */
const LEAST_AMOUNT = 1000;

const TEXTS = {
  pledge: {
    title: 'Ahadi hapa',
    amount: 'Kiasi cha ahadi (TZS)',
    send: 'Tuma ahadi',
    thanks: 'Asante! Ahadi yako imepokelewa. Kamati itaithibitisha hivi punde.',
  },
  payment: {
    title: 'Ushahidi wa malipo',
    amount: 'Kiasi ulicholipa (TZS)',
    send: 'Tuma ushahidi',
    thanks: 'Asante! Taarifa ya malipo yako imepokelewa. Kamati itayathibitisha hivi punde.',
  },
};

const publicData = createModuleData({ changes: { '/solvane/public': [] } });
/**
 * Read once, when the module loads. A missing `e` becomes an empty token, which `claimPage` treats
 * as a closed link.
 */
const params = { token: new URLSearchParams(location.search).get('e') ?? '' };

function ClaimForm({ kind, event }: { kind: Kind; event: PublicEvent }) {
  const [isSent, setSent] = useState(false);
  const isPayment = kind === 'payment';
  const form = useForm<
    { claimantName: string; phone: string; amount: number | null; method: string; reference: string; notes: string },
    unknown
  >({
    initial: { claimantName: '', phone: '', amount: null, method: 'mpesa', reference: '', notes: '' },
    // A reachable number yields `false`, which stands for no error; any other yields the message.
    validate: ({ phone }) => ({ phone: !isReachablePhone(phone) && 'Andika namba sahihi ya simu.' }),
    // `person` gathers what both kinds send: name, phone and notes. Method and reference are taken
    // out of it because the form starts with the method 'mpesa' even for a pledge, and would
    // otherwise send it. An amount of null goes out as 0.
    submit: ({ amount, method, reference, ...person }) =>
      publicData.call('POST /solvane/public/:token/claims', {
        params,
        body: { kind, ...person, claimedAmountTzs: amount ?? 0, ...(isPayment && { method, reference }) },
      }),
    onSaved: () => setSent(true),
  });
  // The key holds both kind and token, so the draft of a pledge stays apart from that of a payment
  // or of another event. The returned `stop` is the effect's cleanup and runs on unmount.
  useLayoutEffect(() => keepForm(form, `claim:${kind}:${params.token}`).stop, []);
  const { fields } = form;
  // This early return has to stay below the hooks, which must run in the same order on every
  // render.
  if (isSent)
    return (
      <Notice id="msg" tone="success">
        {TEXTS[kind].thanks}
      </Notice>
    );

  // An event without payment options gives an empty list, and the block of accounts is then left
  // out.
  const accounts = (event.paymentOptions ?? []).map(({ method, accountName, accountNumber }) => ({
    label: dotted(methodName(method, 'sw'), accountName),
    value: accountNumber,
  }));
  const methods = Object.keys(PAYMENT_METHODS).map((value) => ({ value, label: methodName(value, 'sw') }));
  return (
    <Form
      id="form"
      form={form}
      columns={1}
      footer={
        <SubmitButton id="btn" of={form} size="large" fullWidth>
          {TEXTS[kind].send}
        </SubmitButton>
      }
    >
      {isPayment && accounts.length > 0 && <Facts layout="rows" facts={accounts} />}
      <TextField id="fullName" field={fields.claimantName} label="Jina kamili" autoComplete="name" required />
      <TextField id="phone" field={fields.phone} label="Namba ya simu" type="tel" placeholder="07XXXXXXXX" required />
      <MoneyField
        id="amount"
        field={fields.amount}
        nullable
        label={TEXTS[kind].amount}
        placeholder="100000"
        min={LEAST_AMOUNT}
        whole
        required
      />
      {isPayment && <RadioField field={fields.method} label="Njia ya malipo" layout="row" options={methods} />}
      {isPayment && (
        <TextField
          field={fields.reference}
          label="Namba ya muamala"
          hint="Kama ilivyo kwenye ujumbe au risiti ya malipo."
        />
      )}
      <TextAreaField id="notes" field={fields.notes} label="Maelezo (si lazima)" rows={2} />
    </Form>
  );
}

function ClosedLink({ kind }: { kind: Kind }) {
  return (
    <SwahiliPage title={TEXTS[kind].title}>
      <Notice tone="warning">Kiungo hiki si sahihi au kimefungwa. Omba kiungo kipya kwa kamati.</Notice>
    </SwahiliPage>
  );
}

function LinkedEvent({ kind }: { kind: Kind }) {
  const linked = publicData.useResource('GET /solvane/public/:token', { params });
  const state = linked.state.value;
  // Only a 404 means that the link itself is bad. Other failures go on to `Loaded`, so a passing
  // fault does not tell the guest to ask for a new link.
  if (state.status === 'failed' && state.failure.status === 404) return <ClosedLink kind={kind} />;
  // Undefined until the reply arrives, so the page first shows its title without the line beneath
  // it.
  const event = linked.data?.event;
  return (
    <SwahiliPage
      title={TEXTS[kind].title}
      sub={event && dotted(event.title, formatCalendarDate(event.eventDate), event.venue)}
    >
      <Loaded resource={linked}>{(reply) => <ClaimForm kind={kind} event={reply.event} />}</Loaded>
    </SwahiliPage>
  );
}

/** The page on which a guest, without an account, tells of a pledge or a payment. */
export function claimPage(kind: Kind): ComponentType {
  // The token is tested out here because `LinkedEvent` calls a hook that makes the request, and a
  // hook cannot be skipped from within. An empty token therefore sends nothing.
  return () => (params.token ? <LinkedEvent kind={kind} /> : <ClosedLink kind={kind} />);
}
