/*
 * Edits the wording of one notification, one channel at a time, with buttons that insert
 * placeholders and a preview filled with sample details. The form holds the texts of both channels
 * at once, so switching channel changes which fields are drawn but not what has been typed. Saving
 * sends just the fields that differ from the stored setting, while restoring asks the server for
 * its default and puts the reply into the form. Unsaved text is reported to the guard that the
 * notification list asks before it switches editors.
 */
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { CUSTOMER_PORTAL } from '#contract/accounting/portal-link.ts';
import type { HrChannel, HrNotificationSetting, HrWordingField } from '#contract/hr-payroll/hr-settings.ts';
import { PLACEHOLDER } from '#contract/notifications/catalog.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { companyName, tenantId } from '#core/session/session-store.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { insertAtCaret } from '#ui/form/insert-at-caret.ts';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { changeNotification, notificationSettings, restoreDefaultWording } from './notification-settings.ts';

/**
 * Holds a string for each field, even one that the notification does not have; wordingOf fills
 * those with an empty text.
 */
type Wording = Record<HrWordingField, string>;
type TextControl = HTMLInputElement | HTMLTextAreaElement;

export const channelNames = vocabulary<HrChannel>({ sms: ['SMS', 'SMS'], email: ['Email', 'Barua pepe'] });

const fieldNames = vocabulary<HrWordingField>({
  smsBody: ['SMS text', 'Maneno ya SMS'],
  emailSubject: ['Email subject', 'Kichwa cha barua pepe'],
  emailTextBody: ['Email text', 'Maneno ya barua pepe'],
});

/**
 * The keys are the names written between the braces in a message. The labels are for the insert
 * buttons alone and do not end up in the text.
 */
const placeholderNames = vocabulary({
  company_name: ['Company', 'Kampuni'],
  employee_name: ['Employee', 'Mfanyakazi'],
  period: ['Period', 'Kipindi'],
  gross_pay: ['Gross pay', 'Mshahara ghafi'],
  net_pay: ['Net pay', 'Mshahara halisi'],
  portal_link: ['Portal link', 'Kiungo cha portal'],
  days: ['Days', 'Siku'],
  start_date: ['First day', 'Siku ya kwanza'],
  end_date: ['Last day', 'Siku ya mwisho'],
});

function withSamples(text: string): string {
  // Built on each call, so the company name and the language are those of the moment.
  const samples: Record<string, string> = {
    company_name: companyName() || lang('Your company', 'Kampuni yako'),
    employee_name: 'Asha Mrisho',
    period: '03/2026',
    gross_pay: 'TSh 600,000',
    net_pay: 'TSh 516,000',
    portal_link: `${publicOrigin()}${CUSTOMER_PORTAL}?tenantId=${tenantId()}&mode=employee`,
    days: '5',
    start_date: '2026-03-09',
    end_date: '2026-03-13',
  };
  // A name without a sample keeps its placeholder: {{days}} becomes 5, while a mistyped {{dayz}}
  // stays visible in the preview.
  return text.replace(PLACEHOLDER, (placeholder, name: string) => samples[name] ?? placeholder);
}

/**
 * Measures the text after the samples are filled in, so the count is an estimate: a longer name or
 * amount in a real message can change the number of parts. It warns when the text needs more than
 * one SMS, or when a character forces it into Unicode.
 */
function SmsMeter({ text }: { text: string }) {
  const { len, parts, gsm, bad } = smsMeter(text);
  return (
    <Text size="small" tone={parts > 1 || !gsm ? 'warning' : 'neutral'}>
      {dotted(
        lang(`${counted(len, 'character')} · ${parts} SMS`, `Herufi ${len} · SMS ${parts}`),
        !gsm && lang(`“${bad}” makes it Unicode (70 per SMS)`, `“${bad}” inaifanya Unicode (70 kwa SMS)`),
      )}
    </Text>
  );
}

function Preview({ channel, wording }: { channel: HrChannel; wording: Wording }) {
  // For email the subject and the body are joined by a blank line. An empty one is dropped first,
  // so no stray gap is left.
  const text = withSamples(
    channel === 'sms' ? wording.smsBody : [wording.emailSubject, wording.emailTextBody].filter(Boolean).join('\n\n'),
  );
  return (
    <div class="hr-wording-preview">
      <Row justify="between">
        <Text size="small" strong>
          {lang('Preview with sample details', 'Mwonekano wenye taarifa za mfano')}
        </Text>
        {channel === 'sms' && <SmsMeter text={text} />}
      </Row>
      <Text block>{text}</Text>
    </div>
  );
}

/**
 * The blanks come first and the setting's own values are spread over them, so a stored value wins.
 * The form uses this both for its first values and after a restore.
 */
function wordingOf({ fields = [] }: HrNotificationSetting): Wording {
  return {
    smsBody: '',
    emailSubject: '',
    emailTextBody: '',
    ...Object.fromEntries(fields.map(({ field, value }) => [field, value])),
  };
}

const readNotifications = async () =>
  mapResult(await notificationSettings.reload({ quietly: true }), ({ notifications }) => notifications);

export function WordingEditor({ setting, onClose }: { setting: HrNotificationSetting; onClose: () => void }) {
  const { fields = [] } = setting;
  // A channel that has no field to edit is left out, so the switch between channels does not lead
  // to an empty form.
  const channels = (setting.channels ?? []).filter((name) => fields.some((field) => field.channel === name));
  // The first channel is picked when the editor opens. 'sms' is the fallback when the setting has
  // no editable channel.
  const channel = useSignal(channels[0] ?? 'sms');
  const shown = fields.filter((field) => field.channel === channel.value);
  const [subject, body] = [useRef<HTMLInputElement>(null), useRef<HTMLTextAreaElement>(null)];
  // Remembered when a control loses focus, because pressing an insert button moves the focus away
  // before insert runs.
  const lastUsed = useRef<TextControl>(null);

  const form = useForm<Wording, unknown>({
    initial: wordingOf(setting),
    record: editedRecord(readNotifications, 'key', setting, wordingOf),
    submit(values) {
      // Compared with the stored values, so a text that was changed and then typed back counts as
      // unchanged. If only the SMS was edited, `copy` holds smsBody alone and the email texts are
      // not sent.
      const changed = fields.filter(({ field, value }) => values[field] !== value);
      // Nothing to save still counts as success, without a request. The `false` reaches onSaved,
      // which then closes the editor without the toast.
      if (changed.length === 0) return succeed(false);
      return changeNotification(setting.key, {
        copy: Object.fromEntries(changed.map(({ field }) => [field, values[field]])),
      });
    },
    onSaved(saved) {
      if (saved)
        toast(lang('Wording saved. The next message uses it.', 'Maneno yamehifadhiwa. Ujumbe unaofuata utayatumia.'));
      onClose();
    },
  });
  // Passed as a function, so the guard reads the state of the form when it asks and not as it was
  // at this render.
  useUnsavedGuard(() => form.dirty.value);

  // Runs once, on opening. The subject is present only when email is the first channel; otherwise
  // the message body takes the focus. The caret goes to the end, so typing continues the existing
  // text.
  useEffect(() => {
    const first = subject.current ?? body.current;
    first?.focus();
    first?.setSelectionRange(first.value.length, first.value.length);
  }, []);

  /** Into the control last written in, else at the end of the message. */
  function insert(name: string) {
    // Switching channel removes the control that was last used, and text put into a detached
    // element would be lost. In that case the message body on screen is used.
    const used = lastUsed.current?.isConnected ? lastUsed.current : body.current;
    insertAtCaret(used, `{{${name}}}`);
  }

  const restore = () =>
    runRequest({
      confirm: lang('Go back to the default wording for this message?', 'Rudisha maneno ya awali ya ujumbe huu?'),
      async request() {
        const result = await restoreDefaultWording(setting.key);
        // The form takes the wording from the reply, not from `setting`, which in this closure is
        // still the one from before the restore. The editor stays open, and after a failure the
        // typed text is left alone.
        if (result.ok) form.reset(wordingOf(result.data));
        return result;
      },
      failure: lang('Could not restore the default.', 'Imeshindwa kurudisha ya awali.'),
    });

  const buttons = (
    <Row justify="end">
      <Button variant="ghost" disabled={!setting.customized} onClick={restore}>
        {lang('Restore default wording', 'Rudisha maneno ya awali')}
      </Button>
      <Button onClick={onClose}>{WORDS.cancel()}</Button>
      <SubmitButton of={form} busyLabel={WORDS.saving()}>
        {lang('Save wording', 'Hifadhi maneno')}
      </SubmitButton>
    </Row>
  );

  // The insert buttons come from the last shown field that has variables, and they serve whichever
  // control was used last. The key of the text area is the channel, so a switch makes a new
  // element. Key and ref are shared, which relies on a channel having one text area at most.
  return (
    <Form form={form} columns={1} footer={buttons}>
      {channels.length > 1 && (
        <Row>
          <Segmented
            label={lang('Channel', 'Njia')}
            options={channels.map((value) => ({ value, label: channelNames.label(value) }))}
            value={channel.value}
            onChange={(value) => (channel.value = value)}
          />
        </Row>
      )}
      {shown.map(({ field }) => {
        const common = { label: fieldNames.label(field), field: form.fields[field] };
        return field === 'emailSubject' ? (
          <TextField key={field} {...common} inputRef={subject} onBlur={() => (lastUsed.current = subject.current)} />
        ) : (
          <TextAreaField
            key={channel.value}
            {...common}
            inputRef={body}
            onBlur={() => (lastUsed.current = body.current)}
            rows={field === 'smsBody' ? 3 : 7}
          />
        );
      })}
      <Row gap="tight">
        <span class="muted">{lang('Insert', 'Weka')}</span>
        {shown
          .findLast(({ variables }) => variables.length > 0)
          ?.variables.map((name) => (
            <Button key={name} size="small" title={`{{${name}}}`} onClick={() => insert(name)}>
              {placeholderNames.label(name)}
            </Button>
          ))}
      </Row>
      <Preview channel={channel.value} wording={form.values} />
    </Form>
  );
}
