/*
 * Opens the dialog for writing one mail to a lead, a contact, typed addresses or groups, and hands
 * the finished mail to sendEmail. Each opening makes its own audience and its own delivery. The
 * picked people live in the audience, outside the form's fields, so KeptAudience copies the choice
 * both ways between the two. That puts the picks into the form's values, from which the draft is
 * kept and restored.
 */
import { untracked, useSignalEffect } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { ContactGroup } from '#contract/crm/contact.ts';
import { renameDraft } from '#core/drafts/draft-store.ts';
import { lang } from '#core/language.ts';
import { htmlToText, sanitizeMailHtml } from '#core/outside-text/sanitise.ts';
import { Attachments } from '#documents/mail/attachments.tsx';
import { nextStatus } from '#features/lead-view/lead-services.ts';
import { failedWith } from '#features/messaging-data.ts';
import { CopyCost } from '#features/sms-compose/copy-cost.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ColourPalette } from '#ui/form/colour/colour-palette.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import { RichTextField } from '#ui/form/rich-text/rich-text-field.tsx';
import { richTextTools } from '#ui/form/rich-text/rich-text-tools.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { leadStages } from '#widgets/lead-stages.ts';
import { CRM_WORDS } from '../crm-words.ts';
import { type Audience, createAudience } from './audience.ts';
import { IdentityStrip } from './identity-strip.tsx';
import { admitFiles } from './mail-rules.ts';
import { RecipientArea } from './recipient-area.tsx';
import { createDelivery, type Mail, sendEmail } from './send-email.ts';

export interface EmailOptions {
  to?: string | undefined;
  name?: string | undefined;
  /**
   * Goes to the audience with the address and name, since the To field holds address text alone.
   * It is also part of the draft's name when there is no lead.
   */
  phone?: string | undefined;
  /** Empty for a contact. */
  leadId?: string | undefined;
  /**
   * The lead's present stage. It is read only together with leadId, to work out the stage that the
   * promote box offers.
   */
  status?: string | undefined;
  smsOn?: boolean;
  groupId?: string;
  groupName?: string;
  /** Further groups that are picked at the opening. */
  groups?: ContactGroup[];
}

/** The form, and so the draft, holds whoever is picked beside its fields. */
function KeptAudience({ form, audience }: { form: Pick<FormState<Mail>, 'set' | 'values'>; audience: Audience }) {
  // Form to audience. The comparison stops the two effects from answering each other without end:
  // the form.set below changes this dependency, so the effect runs again, finds the same choice
  // and leaves it alone. JSON is compared because equal choices may be different objects.
  useEffect(() => {
    // By now the draft may have filled it in.
    const held = form.values.audience;
    if (JSON.stringify(held) !== JSON.stringify(audience.choice)) audience.choose(held);
  }, [form.values.audience]);
  // Audience to form. Only the reading of choice should rerun this effect, so the write is
  // untracked and signals read inside form.set do not become dependencies.
  useSignalEffect(() => {
    const { choice } = audience;
    untracked(() => form.set({ audience: choice }));
  });
  return null;
}

export function openEmailComposer({
  to = '',
  name,
  phone,
  leadId,
  status = '',
  smsOn = false,
  groupId,
  groupName,
  groups = [],
}: EmailOptions = {}) {
  const audience = createAudience();
  const deliver = createDelivery();
  // Remembering and picking come before the initial values are built, so that audience.choice
  // already holds the opening groups when the form takes it over.
  audience.remember({ email: to, name, phone });
  if (groupId) audience.pick(groupId, groupName);
  for (const group of groups) audience.pick(group.groupId, group.groupName);
  // What was written to some people never opens for others, who may share an address or have none.
  const recipient = leadId || to || groupId || groups.map((group) => group.groupId).join('+');
  // A lead's id is enough by itself, as in "crm-email:L1". Without a lead, phone and name are
  // added, so two people at one address keep separate drafts: "crm-email:" followed by the
  // address, the phone and the name. Two groups and nothing else give "crm-email:g1+g2".
  const draftName = ['crm-email', recipient, ...(leadId ? [] : [phone, name].filter(Boolean))].join(':');
  // Carries a draft named by the address alone over to the fuller name. With no lead, phone or
  // name the two names are equal.
  if (to) renameDraft(`crm-email:${to}`, draftName);
  // Without a lead, or without a further stage, this is empty and the promote box is not shown.
  const nextStage = leadId ? nextStatus(status) : undefined;
  const initial: Mail = {
    to,
    audience: audience.choice,
    subject: '',
    bodyHtml: '',
    files: [],
    alsoSms: smsOn,
    promote: false,
  };

  return openFormDialog({
    id: 'crmEmailOverlay',
    size: 'large',
    title: lang('New email', 'Barua pepe mpya'),
    submitLabel: CRM_WORDS.sendEmail(),
    busyLabel: lang('Sending…', 'Inatuma…'),
    discardMessage: draftIsKept(),
    initial,
    // Judged by the text and not by the markup, so tags that hold no words still count as an empty
    // message.
    validate: ({ bodyHtml }) => ({
      bodyHtml: !htmlToText(bodyHtml) && lang('Write a message first', 'Andika ujumbe kwanza'),
    }),
    choice: () => audience.picked.value.map((group) => group.groupId),
    submit: (mail) => sendEmail(mail, { audience, deliver, leadId }),
    failure: failedWith(),
    // isWhole is false when addresses were skipped or SMS copies did not all go out, so a partial
    // sending shows as a warning.
    onSaved: ({ text, isWhole }) => toast(text, isWhole ? 'success' : 'warning'),
    body: (form) => (
      <>
        <FormDraft form={form} name={draftName} onRestored={() => audience.choose(form.values.audience)} />
        <KeptAudience form={form} audience={audience} />
        <RecipientArea audience={audience} to={form.fields.to} />
        <TextField wide required field={form.fields.subject} label={lang('Subject', 'Mada')} />
        <RichTextField
          field={form.fields.bodyHtml}
          label={lang('Message', 'Ujumbe')}
          sanitise={sanitizeMailHtml}
          tools={richTextTools('underline', 'bullets', 'link')}
          colourTools={(paint) => <ColourPalette onPick={paint} />}
        />
        <Attachments field={form.fields.files} admit={admitFiles} />
        <CheckboxField
          id="crmAlsoSms"
          field={form.fields.alsoSms}
          label={lang('Also send as SMS', 'Tuma pia kama SMS')}
          hint={
            form.fields.alsoSms.value && (
              <CopyCost people={audience.recipients(form.fields.to.value)} bodyHtml={form.fields.bodyHtml.value} />
            )
          }
        />
        {nextStage && (
          <CheckboxField
            field={form.fields.promote}
            label={lang('Move the lead to ', 'Mhamishie mtarajiwa: ') + leadStages.label(nextStage)}
          />
        )}
        <IdentityStrip />
      </>
    ),
  });
}
