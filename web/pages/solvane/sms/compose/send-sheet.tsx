/*
 * Draws the sheet in which a campaign is written, aimed, priced and sent. Text, name and audience
 * live in the shared draft, while the timing and the save belong to one opening of the sheet.
 * Changes to the text or audience lead, after a pause, to a preview request whose reply feeds the
 * sample bubble, the figures and one note. The footer hands the chosen mode to submitCampaign,
 * which reads the draft itself and closes the sheet once the server has accepted the campaign.
 */
import { useSignal } from '@preact/signals';
import { Send } from 'lucide-preact';
import { useEffect, useState } from 'preact/hooks';
import { formatPhone } from '#contract/phone-number.ts';
import type { CampaignPreview, NewCampaign } from '#contract/solvane/bulk.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { balanceText, buySms, buySmsLabel, eventsSmsBalance } from '#features/events-sms.ts';
import { Button } from '#ui/actions/button.tsx';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField, DateTimeField } from '#ui/form/date-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { templates } from '../bulk-data.ts';
import { SenderWarning } from '../settings/sender-warning.tsx';
import { BULK_WORDS, repeats } from '../words.ts';
import { audienceOf, changeDraft, draft, isEmptyAudience } from './draft.ts';
import { MessageField } from './message-field.tsx';
import { Recipients } from './recipients.tsx';
import {
  askPreview,
  createCampaignSave,
  scheduleWord,
  submitCampaign,
  testSend,
  testWord,
  type Timing,
} from './submit-campaign.tsx';
import '../bulk-sms.css';

const PREVIEW_PAUSE_MS = 300;

/** Asked for once typing pauses. A failure shows no figures; the submission judges for itself. */
function usePreview(): CampaignPreview | undefined {
  // Holds the last reply, so the earlier figures stay on show until a newer one arrives.
  const preview = useSignal<CampaignPreview>();
  const [body, audience] = [draft.value.body, audienceOf(draft.value)];
  const isEmpty = isEmptyAudience(audience);
  // audienceOf builds a new object at each render. The effect therefore depends on its JSON form,
  // as the object itself would restart the pause at every render.
  useEffect(() => {
    // False from the start for an empty audience, so the timer may fire but no request is made.
    let isCurrent = !isEmpty;
    async function ask() {
      const reply = isCurrent && (await askPreview({ body, audience }));
      // Checked again after the wait, because the text may have changed while the request was
      // under way. A reply to the older text is then dropped.
      if (isCurrent && reply) preview.value = reply.ok ? reply.data : undefined;
    }
    const pause = setTimeout(ask, PREVIEW_PAUSE_MS);
    // Runs before the next effect and on unmount: it cancels a pending timer and marks a request
    // under way as outdated.
    return () => {
      isCurrent = false;
      clearTimeout(pause);
    };
  }, [body, JSON.stringify(audience)]);
  // Hides the old figures as soon as the audience is emptied, without waiting for the timer.
  return isEmpty ? undefined : preview.value;
}

function PreviewNote({
  preview: { creditsEstimate, invalid = [], unknownVariables = [], optedOut },
}: {
  preview: CampaignPreview;
}) {
  // An unknown balance counts as infinite, so the shortage notice does not show before the balance
  // is there.
  const { balance = Infinity, isWaived } = eventsSmsBalance.data ?? {};
  // With an estimate of 120 and a balance of 100 the notice shows, unless payment is waived. An
  // empty body is passed over, since askPreview sends a single space in its place and the estimate
  // is then not that of a real message.
  if (!isWaived && draft.value.body && creditsEstimate > balance) {
    return (
      <Notice
        tone="danger"
        actions={
          <Button variant="link" onClick={buySms}>
            {buySmsLabel()}
          </Button>
        }
      >
        {lang('Balance is not enough.', 'Salio halitoshi.')}
      </Notice>
    );
  }
  // One note shows at a time, in this order: balance, invalid numbers, unknown variables, people
  // who opted out.
  if (invalid.length > 0)
    return <Text tone="danger">{lang(`${invalid.length} invalid numbers`, `Namba ${invalid.length} si sahihi`)}</Text>;
  if (unknownVariables.length > 0)
    return (
      <Text tone="warning">
        {lang('Unknown variable: ', 'Kigezo kisichojulikana: ') +
          unknownVariables.map((name) => `{${name}}`).join(', ')}
      </Text>
    );
  // Zero and a missing count both give no note.
  return optedOut ? <Text tone="neutral">{lang(`${optedOut} opted out`, `Waliojitoa: ${optedOut}`)}</Text> : null;
}

function Estimate() {
  const preview = usePreview();
  const { body } = draft.value;
  // The sample is the first one the server filled in. Without text it is ignored and the bubble
  // shows its hint; without a preview the bubble shows the raw text.
  const sample = body ? preview?.samples?.[0] : undefined;
  return (
    <Stack gap="small">
      <p class="sms-bubble" title={sample && (sample.name || formatPhone(sample.phone))}>
        {sample?.body ?? (body || lang('Your message will appear here.', 'Ujumbe wako utaonekana hapa.'))}
      </p>
      {isEmptyAudience(audienceOf(draft.value)) && (
        <p class="muted">{lang('Choose recipients.', 'Chagua wapokeaji.')}</p>
      )}
      {preview && (
        <>
          <strong role="status">
            {dotted(
              lang(
                `${formatNumber(preview.recipientCount)} recipients`,
                `Wapokeaji ${formatNumber(preview.recipientCount)}`,
              ),
              body && `${formatNumber(preview.creditsEstimate)} SMS`,
              `${lang('Balance', 'Salio')} ${balanceText()}`,
            )}
          </strong>
          <PreviewNote preview={preview} />
        </>
      )}
    </Stack>
  );
}

function TemplateChoice() {
  const saved = templates.data ?? [];
  function take(id: string) {
    // An id that matches no template, such as that of the blank choice, changes nothing.
    const template = saved.find((one) => one.id === id);
    // The template's text replaces what was written, but its name is taken only while the campaign
    // has none.
    if (template) changeDraft({ body: template.body, name: draft.value.name || template.name });
  }
  // The selection is not stored but found by comparing texts. Editing one letter of a template's
  // text clears it, and of two templates with equal text the first is shown.
  return (
    <SelectField
      label={lang('Template', 'Kiolezo')}
      placeholder="—"
      value={saved.find(({ body }) => body === draft.value.body)?.id ?? ''}
      onChange={take}
      options={saved.map(({ id, name }) => ({ value: id, label: name }))}
    />
  );
}

function SendSheet({ close }: { close: () => void }) {
  // Starts blank at each opening, unlike the draft. An end day stays here when the repeat is set
  // back to none, and scheduleOf then ignores it.
  const timing = useSignal<Timing>({ sendAt: '', recurrence: 'none', untilDay: '' });
  const { run } = useSingleRun();
  // The initializer runs once for each mount, so further tries from the same sheet go through the
  // same save. Creating it in the render body would lose what it knows of them.
  const [save] = useState(createCampaignSave);
  // The numbers are the raw text, not the trimmed list. Otherwise a new line would vanish as soon
  // as it was typed.
  const { body, name, phones, numberMode } = draft.value;
  const retime = (changes: Partial<Timing>) => (timing.value = { ...timing.value, ...changes });
  // Gives a handler for one mode. The three campaign buttons share one run, and the timing is read
  // at the click.
  const submit = (mode: NewCampaign['mode']) => () => run(() => submitCampaign(mode, timing.value, save, close));
  // The timing fields count for the schedule button alone; a draft or an immediate send goes out
  // without them.
  const footer = (
    <>
      <Button onClick={() => void testSend()}>{testWord()}</Button>
      <Button onClick={submit('draft')}>{lang('Save draft', 'Hifadhi rasimu')}</Button>
      <Button onClick={submit('schedule')}>{scheduleWord()}</Button>
      <Button variant="primary" icon={Send} onClick={submit('send')}>
        {BULK_WORDS.sendNow()}
      </Button>
    </>
  );
  return (
    <Dialog title={BULK_WORDS.compose()} size="wide" footer={footer}>
      <Stack>
        <SenderWarning />
        <Recipients />
        <Grid columns="main-side" align="start">
          <Stack>
            <Grid>
              <TextField
                label={lang('Campaign name', 'Jina la kampeni')}
                value={name}
                onChange={(typed) => changeDraft({ name: typed })}
              />
              <TemplateChoice />
            </Grid>
            <MessageField value={body} onChange={(typed) => changeDraft({ body: typed })} />
            <Estimate />
          </Stack>
          <Stack>
            <TextAreaField
              label={lang('Other numbers, one per line', 'Namba nyingine, moja kila mstari')}
              rows={2}
              value={phones}
              onChange={(typed) => changeDraft({ phones: typed })}
            />
            <CheckboxField
              label={lang('Text every number of a contact', 'Tuma kwa namba zote za mtu')}
              value={numberMode === 'all'}
              onChange={(isOn) => changeDraft({ numberMode: isOn ? 'all' : 'one' })}
            />
            <DateTimeField
              label={lang('Schedule for', 'Panga kwa tarehe')}
              value={timing.value.sendAt}
              onChange={(sendAt) => retime({ sendAt })}
            />
            <SelectField
              label={lang('Repeat', 'Rudia')}
              options={repeats.options()}
              value={timing.value.recurrence}
              onChange={(recurrence) => retime({ recurrence })}
            />
            {timing.value.recurrence !== 'none' && (
              <DateField
                label={lang('Until', 'Hadi')}
                value={timing.value.untilDay}
                onChange={(untilDay) => retime({ untilDay })}
              />
            )}
          </Stack>
        </Grid>
      </Stack>
    </Dialog>
  );
}

/**
 * The dialog supplies the close function, which is passed down so that the sheet can be closed
 * after a submission.
 */
export function openSend(): void {
  void openDialog((close) => <SendSheet close={close} />);
}
