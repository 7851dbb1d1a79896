/*
 * Shows the form that adds an admin to one event. The name field suggests the event's guests;
 * picking one fills in the phone too, while typing a new name calls for an empty phone. On saving,
 * the dialog closes and a toast tells whether a sign-in code was sent. The submit button's wording
 * depends on whether the form holds a message.
 */
import { useState } from 'preact/hooks';
import { typedPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { createFillIn } from '#ui/form/fill-in.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { eventData, signed, withWorkspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { useGuestOptions } from '../payments/payment-fields.tsx';
import { EVENT_WORDS, refusals } from '../words.ts';

function AdminDialog({ workspace: { params, guests }, close }: InEvent & { close: () => void }) {
  // All three fields start as empty text, so the trims in submit never meet undefined.
  const form = useForm({
    initial: { name: '', phone: '', email: '' },
    // Values are trimmed here and not while typing. A blank email is sent as undefined, and the
    // role is fixed, so this form cannot add any other kind of member.
    submit: ({ name, phone, email }) =>
      eventData.call('POST /solvane/events/:eventId/admins', {
        params,
        body: signed({
          displayName: name.trim(),
          phone: phone.trim(),
          email: email.trim() || undefined,
          role: 'admin',
        }),
      }),
    failure: refusals(),
    // The dialog closes before the toast appears. Without a sent code the server's own message is
    // shown, or the general "saved" wording if that is empty.
    onSaved({ otpSent, message }) {
      close();
      toast(
        otpSent
          ? lang('Admin added · sign-in code sent', 'Msimamizi ameongezwa · msimbo wa kuingia umetumwa')
          : message || EVENT_WORDS.saved(),
      );
    },
  });
  const { fields } = form;
  // The initialiser runs on the first render only, so onChange and onSelect share one filler for
  // as long as the dialog is open.
  const [fillPhone] = useState(() => createFillIn<string>({ overTyped: true }));
  return (
    <FormDialog
      form={form}
      title={lang('Add admin', 'Ongeza msimamizi')}
      size="small"
      submitLabel={form.message.value ? lang('Add + send OTP', 'Ongeza + tuma OTP') : WORDS.add()}
      busyLabel={lang('Sending…', 'Inatuma…')}
    >
      <SuggestField
        id="aName"
        field={fields.name}
        label={WORDS.name()}
        placeholder={lang('Search a name or type a new one…', 'Tafuta jina au andika jipya…')}
        options={useGuestOptions(guests)}
        // The code to sign in must not go to the guest who was picked before.
        onChange={() => fillPhone(fields.phone, '')}
        onSelect={({ label, phone }) => {
          // Set by hand together with the phone, so that both fields describe the same guest.
          fields.name.value = label;
          fillPhone(fields.phone, typedPhone(phone));
        }}
        required={lang('Enter name', 'Andika jina')}
      />
      <TextField
        id="aPhone"
        field={fields.phone}
        label={WORDS.phone()}
        type="tel"
        required={lang('Enter phone number', 'Andika namba ya simu')}
      />
      <TextField
        id="aEmail"
        field={fields.email}
        label={lang('Email (optional)', 'Barua pepe (si lazima)')}
        type="email"
        placeholder="jina@example.com"
      />
    </FormDialog>
  );
}

/**
 * Wrapped in withWorkspace, which supplies the event's params and guests that the dialog needs.
 */
export const showAddAdmin = withWorkspace((workspace) =>
  openDialog((close) => <AdminDialog workspace={workspace} close={close} />),
);
