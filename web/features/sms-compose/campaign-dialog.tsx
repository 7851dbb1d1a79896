import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { dayAndTimeOf, instantOf } from '#contract/calendar-day.ts';
import { type AudienceGroup, peopleOf, phoneOf } from '#contract/messaging/audience.ts';
import type { CampaignResult, NewSmsCampaign, SmsCampaign } from '#contract/messaging/sms-requests.ts';
import { countSmsChannels } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { askOnce } from '#core/saves/save.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { channelSendLine, twilioConnected } from '#core/sms-routes.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { audienceGroups, groupLabels } from '#features/audience/audience-groups.ts';
import { AudiencePicker } from '#features/audience/audience-picker.tsx';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { Button } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import { createStoredMessage } from '#ui/form/message-save.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { creditsText } from './campaign-cost.ts';
import { SmsBodyField } from './sms-body-field.tsx';
import { passedTime } from './time-to-come.ts';

interface CampaignDialogOptions {
  words: {
    noGroups: ComponentChildren;
    chooseGroups: string;
    emptyMessage: string;
    /** Stands before the three counts. */
    sent: string;
    draftSaved: string;
  };
  /** What a draft without groups gives as its audience. */
  segmentWithoutGroups: (name: string) => string;
  /** Sent in place of an empty sender field. Without it, the field goes as typed. */
  defaultSender?: () => string;
  /** The groups that are ticked at first: what their caller knows them by, and how to find them. */
  preselect?: { ids: string[]; among: (all: AudienceGroup[]) => AudienceGroup[] };
  /** A campaign that has not gone out, to change in place of making one. */
  editing?: SmsCampaign & { campaignId: string };
}

/** `result` is absent for a draft. */
interface CampaignOutcome {
  campaign: NewSmsCampaign;
  result?: CampaignResult;
}

const isComing = (moment = '') => Date.parse(moment) > Date.now();

function firstValues({ name, groupKeys, senderId, body, scheduledFor, estimatedRecipients }: SmsCampaign = {}) {
  return {
    // Saved without a name, a campaign bears those of its groups, and follows them when they are changed.
    audience: name === groupLabels(groupKeys) ? '' : (name ?? ''),
    groupKeys: groupKeys ?? [],
    recipients: estimatedRecipients || null,
    senderId: senderId ?? '',
    body: body ?? '',
    // Saved again with a time that has passed, a campaign that could not go out would go at once.
    scheduledFor: isComing(scheduledFor) ? dayAndTimeOf(scheduledFor) : '',
  };
}

type Values = ReturnType<typeof firstValues>;

const readCampaigns = () => messagingData.rows('GET /bulk-sms/campaigns', 'campaigns?');

const splitOf = (groupKeys: string[]) => countSmsChannels(peopleOf(audienceGroups.data ?? [], groupKeys).map(phoneOf));
const channelLine = (groupKeys: string[]) =>
  channelSendLine(splitOf(groupKeys), twilioConnected(notificationSettings.data));

/** The credits that a text to these groups takes, as a sentence. */
const campaignCost = (groupKeys: string[], body: string) =>
  creditsText(peopleOf(audienceGroups.data ?? [], groupKeys), body, Boolean(notificationSettings.data?.sms?.provider));

/** What goes to these groups, and what it takes. */
export const sendingLine = (groupKeys: string[], body: string) =>
  dotted(channelLine(groupKeys), campaignCost(groupKeys, body));

/** Whom a campaign reaches, by name: a number alone does not tell one group from another. */
export const groupsLine = (groupKeys: string[]) => `${lang('To', 'Kwa')}: ${groupLabels(groupKeys)}`;

/** Asked before a campaign goes out. */
function sendingQuestion(groupKeys: string[], body: string): string {
  const line = channelLine(groupKeys);
  return [lang(`Send ${line} now?`, `Tuma ${line} sasa?`), groupsLine(groupKeys), campaignCost(groupKeys, body)]
    .filter(Boolean)
    .join('\n');
}

function campaignOf(values: Values, options: CampaignDialogOptions): NewSmsCampaign {
  const name = values.audience.trim() || groupLabels(values.groupKeys);
  return {
    name,
    audienceSegment: values.groupKeys.join(', ') || options.segmentWithoutGroups(name),
    groupKeys: values.groupKeys,
    estimatedRecipients: splitOf(values.groupKeys).total || (values.recipients ?? 0),
    senderId: values.senderId.trim() || (options.defaultSender?.() ?? ''),
    body: values.body.trim(),
    requestedByUserId: actingUserId(),
  };
}

interface StoredCampaign {
  campaignId: string;
}

const createMessage = ({ editing }: CampaignDialogOptions) =>
  createStoredMessage({
    first: editing,
    idOf: ({ campaignId }) => campaignId,
    find: (campaignId) => succeed({ campaignId }),
    create: (body: NewSmsCampaign): Promise<Result<StoredCampaign>> =>
      messagingData.call('POST /bulk-sms/campaigns', { body }),
    async change(stored, body) {
      const work = () => messagingData.call('PUT /bulk-sms/campaigns/:campaignId', { params: stored, body });
      // The form has just read the campaign that it edits, and reads it again before another try.
      return mapResult(await (stored === editing ? work() : askOnce(work)), () => stored);
    },
  });

type Message = ReturnType<typeof createMessage>;

/** What a campaign can't go out without, be it now or by itself at its time. */
function missingIn({ body, groupKeys }: NewSmsCampaign, { words }: CampaignDialogOptions): string {
  if (!body) return words.emptyMessage;
  return groupKeys.length > 0 ? '' : lang('Select at least one contact group', 'Chagua angalau kundi moja la anwani');
}

async function saveDraft(values: Values, options: CampaignDialogOptions, { store }: Message) {
  const scheduledFor = instantOf(values.scheduledFor) || undefined;
  const passed = passedTime(scheduledFor);
  if (passed) return passed;
  const campaign = { ...campaignOf(values, options), scheduledFor };
  const lacks = scheduledFor && missingIn(campaign, options);
  if (lacks) return lacks;
  const stored = await store(campaign, true);
  if (typeof stored === 'string') return stored;
  return stored.ok ? mapResult(stored, (): CampaignOutcome => ({ campaign })) : failureText(stored, failedWith());
}

async function sendNow(values: Values, options: CampaignDialogOptions, message: Message, tell: (text: string) => void) {
  const campaign = campaignOf(values, options);
  const { groupKeys, senderId, body, estimatedRecipients: count } = campaign;
  const lacks = missingIn(campaign, options);
  if (lacks) return lacks;
  tell(lang('Creating & Sending...', 'Inaunda na kutuma...'));
  const ask = () => vxConfirm(sendingQuestion(groupKeys, body));
  const asksLast = message.isTriedBefore();
  if (!asksLast && !(await ask())) return undefined;

  const fallback = lang('Error', 'Hitilafu');
  // A scheduled campaign keeps its time, so that it still goes out then if it cannot go now.
  const scheduledFor = (options.editing && instantOf(values.scheduledFor)) || undefined;
  const stored = await message.store(isComing(scheduledFor) ? { ...campaign, scheduledFor } : campaign);
  if (typeof stored === 'string') return stored;
  if (!stored.ok) return failureText(stored, failedWith({ fallback }));
  if (asksLast && !(await ask())) return undefined;
  tell(lang(`Sending to ${counted(count, 'recipient')}...`, `Inatuma kwa wapokeaji ${count}...`));
  const executed = await message.send(() =>
    messagingData.call('POST /bulk-sms/campaigns/:campaignId/execute', {
      params: stored.data,
      body: { groupKeys, senderId },
    }),
  );
  if (executed.ok) return mapResult(executed, (result): CampaignOutcome => ({ campaign, result }));
  return failureText(executed, failedWith({ opening: lang('Execution failed: ', 'Imeshindwa kutuma: '), fallback }));
}

/** With a time, what is called a draft goes out by itself. */
function savedText({ campaign }: CampaignOutcome, draftSaved: string): string {
  if (!campaign.scheduledFor) return draftSaved;
  const moment = formatDateTime(campaign.scheduledFor);
  return lang(`Scheduled: it goes out on ${moment}`, `Imeratibiwa: itatumwa ${moment}`);
}

function countsText({ dispatched, skipped, failed }: CampaignResult): string {
  return lang(
    `${dispatched} delivered, ${skipped} skipped, ${failed} failed`,
    `${dispatched} zimefika, ${skipped} zimerukwa, ${failed} zimeshindwa`,
  );
}

function CampaignDialog({
  options,
  ticked,
  close,
}: {
  options: CampaignDialogOptions;
  ticked: AudienceGroup[];
  close: (outcome: CampaignOutcome) => void;
}) {
  const { words, preselect } = options;
  const isSending = useSignal(false);
  const progress = useSignal('');
  const [message] = useState(() => createMessage(options));
  const form = useForm({
    initial: { ...firstValues(options.editing), ...(preselect && { groupKeys: ticked.map(({ key }) => key) }) },
    record: editedRecord(readCampaigns, 'campaignId', options.editing, firstValues),
    choice: () => isSending.value,
    submit: (values) =>
      isSending.value
        ? sendNow(values, options, message, (text) => (progress.value = text))
        : saveDraft(values, options, message),
    onSaved(outcome: CampaignOutcome) {
      close(outcome);
      toast(outcome.result ? `${words.sent} ${countsText(outcome.result)}` : savedText(outcome, words.draftSaved));
    },
  });
  const { fields } = form;
  const groupKeys = fields.groupKeys.value;

  useFresh(audienceGroups);
  useFresh(notificationSettings);

  async function send() {
    isSending.value = true;
    await form.submit();
    isSending.value = false;
  }

  const count = splitOf(groupKeys).total;
  return (
    <FormDialog
      form={form}
      size="large"
      title={
        options.editing
          ? lang('Edit SMS Campaign', 'Hariri Kampeni ya SMS')
          : lang('New SMS Campaign', 'Kampeni Mpya ya SMS')
      }
      submitLabel={lang('Save Draft', 'Hifadhi Rasimu')}
      discardMessage={options.editing ? undefined : draftIsKept()}
      busyLabel={isSending.value ? undefined : lang('Saving...', 'Inahifadhi...')}
      footer={
        <Button disabled={form.busy.value} busyLabel={progress.value} onClick={send}>
          {lang('Send Now', 'Tuma Sasa')}
        </Button>
      }
    >
      {!options.editing && (
        <FormDraft form={form} name={['sms-campaign', ...(preselect?.ids.toSorted() ?? [])].join(':')} />
      )}
      <TextField
        field={fields.audience}
        label={lang('Campaign name', 'Jina la kampeni')}
        placeholder={groupLabels(groupKeys)}
      />
      <TextField
        field={fields.senderId}
        label={lang('Sender ID', 'Jina la mtumaji')}
        placeholder={options.defaultSender?.()}
      />
      <AudiencePicker
        groups={audienceGroups}
        field={fields.groupKeys}
        empty={words.noGroups}
        summary={groupKeys.length > 0 ? sendingLine(groupKeys, fields.body.value) : words.chooseGroups}
      />
      <SmsBodyField shortcodes field={fields.body} />
      <NumberField
        nullable
        whole
        min={0}
        label={lang('Recipients', 'Wapokeaji')}
        readOnly={count > 0}
        value={count || fields.recipients.value}
        onChange={(recipients: number | null) => form.set({ recipients })}
      />
      <DateTimeField field={fields.scheduledFor} label={lang('Schedule the draft for', 'Panga rasimu itumwe')} />
    </FormDialog>
  );
}

/** Writes an SMS campaign, and sends it or keeps it as a draft. Resolves with nothing when cancelled. */
export async function openSmsCampaignDialog(options: CampaignDialogOptions): Promise<CampaignOutcome | undefined> {
  const { editing, preselect } = options;
  // Whether a campaign bears a name of its own is told by those of its groups.
  const groups = (editing || preselect) && (await forDialog(audienceGroups.load()));
  if ((editing || preselect) && !groups) return undefined;
  const ticked = groups?.ok ? (preselect?.among(groups.data) ?? []) : [];
  return openDialog<CampaignOutcome>((close) => <CampaignDialog options={options} ticked={ticked} close={close} />);
}
