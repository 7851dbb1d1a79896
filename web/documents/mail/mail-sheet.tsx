/*
 * Puts up the Send Mail dialog and waits until it is closed. The sender choice is made first, then
 * the form that reads it, then the dialog over both. The form holds what is typed, and the sender
 * choice holds the From mode and the signatures; a subscription between them rewrites the sign-off
 * inside the letter when the closing changes. A branded letter gets no such subscription, since
 * its template signs off by itself.
 */
import { computed } from '@preact/signals';
import { useLayoutEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { mountDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { AddressField } from './address-field.tsx';
import { Attachments } from './attachments.tsx';
import { documentKindLabel, signOff } from './default-letter.ts';
import { LetterField, replaceSignOff, sanitiseLetter } from './letter-field.tsx';
import { createMailForm, type MailForm } from './mail-form.ts';
import type { DocMailOptions } from './mail-options.ts';
import { createSenderChoice, type SenderChoice, SenderSelect } from './sender-choice.tsx';
import './mail-sheet.css';

/**
 * Starts with the To row and a link for each kind of copy; a clicked link gives way to its row,
 * which then stays. `copies` keeps the order of opening, so its last entry is the row to focus.
 */
function Recipients({ fields }: MailForm) {
  const [copies, setCopies] = useState<('Cc' | 'Bcc')[]>([]);
  // Runs once the new row is in the page. The ids `vdmCc` and `vdmBcc` used below must match the
  // one built here; with no copy open the lookup finds nothing.
  useLayoutEffect(() => document.getElementById(`vdm${copies.at(-1)}`)?.focus(), [copies]);

  const offers = (['Cc', 'Bcc'] as const).filter((copy) => !copies.includes(copy));
  return (
    <>
      <AddressField
        field={fields.toEmails}
        label={lang('To', 'Kwa')}
        labelAction={
          <Row gap="medium">
            {offers.map((copy) => (
              <Button key={copy} variant="link" size="small" onClick={() => setCopies([...copies, copy])}>
                {copy}
              </Button>
            ))}
          </Row>
        }
      />
      {copies.includes('Cc') && <AddressField id="vdmCc" field={fields.ccEmails} label="Cc" />}
      {copies.includes('Bcc') && <AddressField id="vdmBcc" field={fields.bccEmails} label="Bcc" />}
    </>
  );
}

/**
 * The phone field is drawn only while SMS or WhatsApp is ticked, but its value belongs to the form
 * and outlasts the hiding.
 */
function MailSheet({ options, form, from }: { options: DocMailOptions; form: MailForm; from: SenderChoice }) {
  const { fields } = form;
  const document = `${documentKindLabel(options.docType)} ${options.ref ?? ''}`;
  return (
    <FormDialog
      form={form}
      title={lang('Send Mail', 'Tuma Barua')}
      description={
        options.messageOnly
          ? options.customerName
          : document + lang(' goes with it as a PDF', ' itaambatishwa kama PDF')
      }
      size="large"
      class="mail-sheet"
      submitLabel={WORDS.send()}
      busyLabel={lang('Sending…', 'Inatuma…')}
    >
      {options.warning && <Notice tone="warning">{options.warning}</Notice>}
      <SenderSelect id="vdmFrom" choice={from} companyName={options.companyName} companyEmail={options.companyEmail} />
      <Recipients {...form} />
      <TextField field={fields.subject} label={lang('Subject', 'Mada')} wide />
      <LetterField
        id="vdmEditor"
        field={fields.bodyHtml}
        label={lang('Message', 'Ujumbe')}
        hint={
          options.branded &&
          lang(
            'Your branded template adds the greeting and the sign-off.',
            'Kiolezo cha kampuni kitaongeza salamu na hitimisho.',
          )
        }
      />
      <Attachments field={fields.files} />
      <Row gap="large">
        <CheckboxField field={fields.email} label={WORDS.email()} />
        <CheckboxField field={fields.sms} label="SMS" />
        <CheckboxField field={fields.whatsapp} label={options.waLabel || 'WhatsApp'} />
      </Row>
      {(fields.sms.value || fields.whatsapp.value) && (
        <TextField field={fields.recipientPhone} type="tel" label={lang('Phone number', 'Namba ya simu')} />
      )}
    </FormDialog>
  );
}

/** Keeps the letter's closing in step with the From choice. Returns the function that stops it. */
function followSender(options: DocMailOptions, form: MailForm, from: SenderChoice): () => void {
  // Reads both `state` and `mode` through `.value`, so a signature that arrives late and a new
  // From choice each recompute the closing.
  const closing = computed(() => {
    const { signatureHtml, defaultSignatureHtml } = from.state.value;
    // The member's saved signature comes before the default one. For the company the empty string
    // makes `signOff` fall back to the company's name.
    return signOff(options, from.mode.value === 'me' ? sanitiseLetter(signatureHtml || defaultSignatureHtml) : '');
  });
  // The callback runs at once with the current closing and again when the HTML differs. Only the
  // sign-off block is swapped, so what was typed around it stays.
  return closing.subscribe((html) => {
    const values = { ...form.values, bodyHtml: replaceSignOff(form.values.bodyHtml, html) };
    // A closing that changed by itself is no reason to ask about unsaved changes.
    if (form.dirty.value) form.set(values);
    else form.reset(values);
  });
}

export async function showMailSheet(options: DocMailOptions): Promise<void> {
  const from = createSenderChoice(options.senderApi);
  // The callback uses `sheet` before its declaration below, which works because it runs only after
  // a send from the mounted dialog.
  const form = createMailForm(options, from, () => sheet.close());
  const stopFollowing = options.branded ? undefined : followSender(options, form, from);
  const sheet = mountDialog(() => <MailSheet options={options} form={form} from={from} />);
  // The subscription must last as long as the dialog, so it is ended only after the outcome has
  // settled.
  await sheet.outcome;
  stopFollowing?.();
}
