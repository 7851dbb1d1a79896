/*
 * Runs the dialog in which a notification template is created or edited, with a live preview and a
 * test send. A stored template is turned into form values by valuesOf, and submitting passes them
 * to save; on success the dialog closes and a toast confirms. Whether a template was handed in
 * settles the mode: with one, saving uses PUT, the key is read-only and the test button appears;
 * without one, saving uses POST. The chips, the preview and the link to the default text are
 * worked out from the form's current values at each render.
 */
import type { NotificationTemplate } from '#contract/messaging/notification-requests.ts';
import {
  DEFAULT_TEMPLATES,
  extractTemplateVars,
  fillTemplate,
  sampleValues,
  TEMPLATE_CHANNELS,
  type TemplateFields,
} from '#contract/messaging/templates.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { lang, language } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { templateKey, notificationTemplates } from './templates.ts';
import '#features/message-preview.css';
import './catalogue.css';

export const channelNames = vocabulary({
  sms: ['SMS', 'SMS'],
  whatsapp: ['WhatsApp', 'WhatsApp'],
  email: ['Email', 'Barua pepe'],
});

/** A built-in template that still has its own name is shown in the reader's language. */
export function templateName({ name, id }: NotificationTemplate): string {
  // Both names are compared because a default template is stored in whichever language was in use
  // when it was created. One stored under its Swahili name is therefore still found for an English
  // reader. A renamed template matches neither name and is shown as stored.
  const builtIn = DEFAULT_TEMPLATES.find((preset) => preset.name === name || preset.swahiliName === name);
  // An empty name falls through to the id as well as a missing one, because the test is || and not
  // ??.
  return builtIn ? lang(builtIn.name, builtIn.swahiliName) : name || id;
}

/**
 * Ten colours: the eight series ones, then neutral and text. The dialog takes them by index modulo
 * the length, so the variable at index 10 starts again with --series-1.
 */
const CHIP_COLOURS = [...[1, 2, 3, 4, 5, 6, 7, 8].map((series) => `--series-${series}`), '--neutral', '--text'];

/**
 * The request names the template by key and carries no message text, so edits still unsaved in the
 * dialog are not part of it. The channel is sms whatever channels the template has ticked.
 */
export async function sendTestTemplate(key: string): Promise<void> {
  // Callers pass the key already trimmed or as stored, so this stops a blank one before a phone
  // number is asked for.
  if (!key) return toast(lang('No template key', 'Kiolezo hakina ufunguo'), 'error');
  await askAndSend({
    question: lang('Enter test phone number (255XXXXXXXXX):', 'Weka namba ya simu ya majaribio (255XXXXXXXXX):'),
    request: (phone) =>
      messagingData.call('POST /notifications/send', {
        body: {
          templateKey: key,
          channel: 'sms',
          recipientPhone: normalizePhone(phone),
          requestedByUserId: actingUserId(),
        },
      }),
    success: lang('Test notification sent', 'Taarifa ya majaribio imetumwa'),
    failure: failedWith(),
  });
}

function save(values: TemplateFields, isStored: boolean) {
  // Filtering TEMPLATE_CHANNELS, rather than sending the ticked values, gives the saved list that
  // constant's order whatever the order of ticking, and drops a value the constant does not
  // contain.
  const body = {
    key: values.key.trim(),
    name: values.name.trim(),
    bodyTemplate: values.bodyTemplate.trim(),
    channels: TEMPLATE_CHANNELS.filter((channel) => values.channels.includes(channel)),
  };
  // Both calls take the same body, with the key inside it, so the method is what separates
  // changing a template from adding one.
  return isStored
    ? messagingData.call('PUT /notifications/templates', { body })
    : messagingData.call('POST /notifications/templates', { body });
}

/**
 * The stored text is called body but the form and the save call it bodyTemplate, and the renaming
 * happens here. A new template starts with sms ticked, while a stored one without channels starts
 * with none ticked, so that opening it does not add a channel.
 */
const valuesOf = (template?: NotificationTemplate): TemplateFields => ({
  key: template ? templateKey(template) : '',
  name: template?.name ?? '',
  bodyTemplate: template?.body ?? '',
  channels: template ? (template.channels ?? []) : ['sms'],
});

function TemplateDialog({ template, close }: { template: NotificationTemplate | undefined; close: () => void }) {
  const form = useForm<TemplateFields, unknown>({
    initial: valuesOf(template),
    record: editedRecord(notificationTemplates, templateKey, template, valuesOf),
    // The mode comes from the template the dialog was opened with, not from the typed key, so a
    // new template whose key matches an existing one is still posted.
    submit: (values) => save(values, template !== undefined),
    failure: failedWith(),
    onSaved() {
      close();
      toast(lang('Template saved', 'Kiolezo kimehifadhiwa'));
    },
  });
  const { fields } = form;
  const { key, bodyTemplate } = form.values;
  // The lookup goes by the key now in the form, so typing a built-in key into a new template also
  // brings up the offer of its default text.
  const preset = DEFAULT_TEMPLATES.find((builtIn) => builtIn.key === key);
  // Undefined when the key is not a built-in one, which hides the link. The link is also hidden
  // while the message already equals this text, as pressing it would change nothing.
  const defaultBody = preset && lang(preset.bodyTemplate, preset.swahiliBody);

  // The test button needs a stored template, since sendTestTemplate refers to it by key alone. The
  // preview fills the message with sample values in the current language and is left out while the
  // message is empty.
  return (
    <FormDialog
      form={form}
      title={template ? templateName(template) : lang('New template', 'Kiolezo kipya')}
      submitLabel={lang('Save Template', 'Hifadhi Kiolezo')}
      busyLabel={lang('Saving...', 'Inahifadhi...')}
      footer={
        template && (
          <Button busyLabel={lang('Sending...', 'Inatuma...')} onClick={() => sendTestTemplate(key.trim())}>
            {lang('Test Send', 'Tuma Jaribio')}
          </Button>
        )
      }
    >
      <TextField required field={fields.name} label={WORDS.name()} />
      <TextField
        required
        field={fields.key}
        label={lang('Key', 'Ufunguo')}
        readOnly={template !== undefined}
        placeholder="order_ready"
      />
      <TextAreaField
        required
        rows={4}
        field={fields.bodyTemplate}
        label={lang('Message', 'Ujumbe')}
        hint={lang(
          'Write a variable in double braces, as {{customerName}}.',
          'Andika kigezo ndani ya mabano mawili, kama {{customerName}}.',
        )}
        labelAction={
          defaultBody &&
          defaultBody !== bodyTemplate && (
            <Button variant="link" onClick={() => form.set({ bodyTemplate: defaultBody })}>
              {lang('Use the default text', 'Tumia maandishi ya awali')}
            </Button>
          )
        }
      />
      <Row id="tplVarChips" gap="tight">
        {extractTemplateVars(bodyTemplate).map((name, index) => (
          <span
            key={name}
            class="template-chip"
            style={{ borderColor: `var(${CHIP_COLOURS[index % CHIP_COLOURS.length]})` }}
          >{`{{${name}}}`}</span>
        ))}
      </Row>
      {bodyTemplate && (
        <p id="tplPreview" class="message-preview">
          {fillTemplate(bodyTemplate, sampleValues(language.value))}
        </p>
      )}
      <CheckboxGroupField
        wide
        layout="row"
        field={fields.channels}
        label={lang('Channels', 'Njia')}
        options={channelNames.options()}
      />
    </FormDialog>
  );
}

/** Edits a template, or makes a new one. */
export function openTemplateDetail(template?: NotificationTemplate): Promise<void> {
  return openDialog((close) => <TemplateDialog template={template} close={() => close()} />);
}
