import { Copy } from 'lucide-preact';
import { dayAndTimeOf, instantOf } from '#contract/calendar-day.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { arrivalText } from '#contract/solvane/arrival.ts';
import { digitsOf } from '#contract/solvane/card-number.ts';
import type { Card, CardSettings, CardStatus } from '#contract/solvane/card.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField, DateTimeField, TimeField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { FormDialog, openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField, SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { eventData, signed, type Workspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { copyMessage } from '../sharing/copy-message.ts';
import { EVENT_WORDS } from '../words.ts';
import { cardRefusals } from './card-data.ts';
import { BOTH_CHANNELS, ChannelsField } from './card-dialogs.tsx';
import { attendanceText } from './card-wording.ts';

const LONGEST_CARD_SMS = 320;

const saveCardSettings = ({ params }: Workspace, settings: CardSettings) =>
  eventData.call('PUT /solvane/events/:eventId/cards/settings', { params, body: signed(settings) });

const readCardSettings =
  ({ params }: Workspace) =>
  async () =>
    mapResult(
      await eventData.call('GET /solvane/events/:eventId/cards', { params }),
      ({ status }) => status.settings ?? {},
    );

function SmsSample({ sample }: Pick<CardStatus, 'sample'>) {
  if (!sample?.text) return null;
  const { parts } = smsMeter(sample.text);
  return (
    <Stack gap="tight" class="is-wide">
      <Row justify="between">
        <strong>{lang('The card SMS', 'SMS ya kadi')}</strong>
        <Text
          size="small"
          tone={sample.length > LONGEST_CARD_SMS ? 'danger' : 'neutral'}
        >{`${sample.length}/${LONGEST_CARD_SMS} · ${lang(`${parts} SMS`, `SMS ${parts}`)}`}</Text>
      </Row>
      <p class="message-box">{sample.text}</p>
    </Stack>
  );
}

export function showSchedule(workspace: Workspace, { settings = {}, sample }: CardStatus): void {
  const valuesOf = (stored: CardSettings) => ({
    auto: stored.auto ?? false,
    channels: stored.channels ?? BOTH_CHANNELS,
    startAt: dayAndTimeOf(stored.startAt),
  });
  void openFormDialog({
    title: lang('Sending schedule', 'Ratiba ya kutuma'),
    columns: 1,
    initial: valuesOf(settings),
    record: editedSettings(readCardSettings(workspace), settings, valuesOf),
    submit(values, stored) {
      const { startAt, ...changes } = changedFields(stored, values);
      return saveCardSettings(workspace, {
        ...changes,
        startAt: startAt === undefined ? undefined : instantOf(startAt),
      });
    },
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => (
      <>
        <SwitchField
          field={fields.auto}
          label={lang('Card days: cards go out by themselves', 'Siku za kadi: kadi zinatumwa zenyewe')}
        />
        <DateTimeField
          field={fields.startAt}
          label={lang('Start', 'Kuanzia')}
          hint={lang(
            'Left empty: 08:00, three days before the event.',
            'Ukiacha wazi: saa 2 asubuhi, siku tatu kabla ya tukio.',
          )}
        />
        <ChannelsField field={fields.channels} />
        <SmsSample sample={sample} />
      </>
    ),
  });
}

export function showSmsToAll({ params }: Workspace, { sample }: CardStatus, cards: readonly Card[]): void {
  void openFormDialog({
    title: lang('Card SMS to all', 'SMS ya kadi kwa wote'),
    description: lang(
      '60 go out every 5 minutes, from 08:00 to 20:00. You can stop it.',
      'Zinatumwa 60 kila dakika 5, saa 2 asubuhi hadi saa 2 usiku. Unaweza kusimamisha.',
    ),
    submitLabel: lang('Start sending', 'Anza kutuma'),
    columns: 1,
    initial: { onlyUnsent: true },
    submit: (values) => eventData.call('POST /solvane/events/:eventId/cards/sms-all', { params, body: signed(values) }),
    failure: cardRefusals(),
    body({ fields, values }) {
      const count = cards.filter(
        ({ persons, phone, sentAt }) => persons > 0 && phone && !(values.onlyUnsent && sentAt),
      ).length;
      return (
        <>
          <CheckboxField
            field={fields.onlyUnsent}
            label={lang('Only cards that have not gone out yet', 'Kadi ambazo hazijatumwa tu')}
            hint={lang(counted(count, 'card'), `Kadi ${count}`)}
          />
          <SmsSample sample={sample} />
        </>
      );
    },
  });
}

function ArrivalDialog({ workspace, settings, close }: InEvent & { settings: CardSettings; close: () => void }) {
  const eventDay = workspace.event.eventDate?.slice(0, 10) ?? '';
  const valuesOf = ({ arrivalDate, arrivalTime = '' }: CardSettings) => ({
    arrivalDate: arrivalDate || eventDay,
    arrivalTime,
  });
  const form = useForm({
    initial: valuesOf(settings),
    record: editedSettings(readCardSettings(workspace), settings, valuesOf),
    submit: ({ arrivalDate, arrivalTime }) =>
      saveCardSettings(workspace, { arrivalDate: arrivalDate || eventDay, arrivalTime }),
    onSaved() {
      close();
      toast(EVENT_WORDS.saved());
    },
  });
  const preview = arrivalText(form.values);
  const remove = async () =>
    (await runRequest({
      request: () => saveCardSettings(workspace, { arrivalDate: '', arrivalTime: '' }),
      success: EVENT_WORDS.saved(),
    })) && close();
  return (
    <FormDialog
      form={form}
      title={lang('Arrival at the venue', 'Muda wa kuwasili ukumbini')}
      description={lang(
        'Shown on the card SMS, the card WhatsApp, the card PDF and the 16:00 reminders — for cards sent from now on.',
        'Inaonekana kwenye SMS ya kadi, WhatsApp ya kadi, PDF ya kadi na kumbukumbu za saa 10 jioni. Kadi zitakazotumwa kuanzia sasa.',
      )}
      footer={settings.arrivalTime && <Button onClick={remove}>{lang('Remove', 'Ondoa')}</Button>}
    >
      <DateField field={form.fields.arrivalDate} label={lang('Arrival date', 'Tarehe ya kuwasili')} />
      <TimeField
        field={form.fields.arrivalTime}
        label={lang('Arrival time', 'Saa ya kuwasili')}
        required={lang('Enter the arrival time.', 'Weka saa ya kuwasili.')}
      />
      <p class="message-box is-wide">
        {preview
          ? lang('On the cards: ARRIVE: ', 'Kwenye kadi: KUWASILI: ') + preview
          : lang('Set a time to show it on the cards.', 'Weka saa ili ionekane kwenye kadi.')}
      </p>
    </FormDialog>
  );
}

export function showArrival(workspace: Workspace, { settings = {} }: CardStatus): void {
  void openDialog((close) => <ArrivalDialog workspace={workspace} settings={settings} close={close} />);
}

export function showShortNos({ params }: Workspace, cards: readonly Card[]): void {
  const holders = cards.filter(({ persons }) => persons > 0);
  const without = holders.filter(({ shortNo }) => !shortNo).length;
  const numbered = holders.length - without;
  void openFormDialog({
    title: lang('Number the cards', 'Weka namba za kadi'),
    description: lang(
      `${counted(holders.length, 'card holder')}, ${numbered} with a number.`,
      `Wenye kadi ${holders.length}, ${numbered} wana namba.`,
    ),
    size: 'small',
    submitLabel: lang('Give numbers', 'Wape namba'),
    initial: { first: '1' },
    validate: () =>
      without === 0 && lang('Every card holder already has a number', 'Wote wenye kadi wana namba tayari'),
    async submit({ first }) {
      const from = Number(digitsOf(first)) || 1;
      const question = lang(
        `Number the ${counted(without, 'card holder')} without one, from ${from} (numbers in use are skipped)?`,
        `Wape namba wenye kadi ${without} wasio na namba, kuanzia ${from} (namba zilizotumika zinarukwa)?`,
      );
      if (!(await vxConfirm(question))) return undefined;
      return eventData.call('POST /solvane/events/:eventId/cards/short-numbers/auto', {
        params,
        body: signed({ from }),
      });
    },
    success: ({ assigned, from, to }) => `${lang('Numbered', 'Namba')} ${assigned}${to ? ` (${from}–${to})` : ''}`,
    body: ({ fields }) => (
      <TextField id="snFrom" field={fields.first} label={lang('First number', 'Namba ya kwanza')} inputMode="numeric" />
    ),
  });
}

function AttendanceDialog({ workspace: { params, event } }: InEvent) {
  const report = eventData.useResource('GET /solvane/events/:eventId/cards/attendance', { params });
  const text = report.data ? attendanceText(event.title, report.data) : '';
  const footer = (
    <>
      <Button onClick={() => report.reload()}>{lang('Refresh', 'Onyesha upya')}</Button>
      <Button
        variant="primary"
        icon={Copy}
        onClick={() => copyMessage(text, document.getElementById('attendanceText'))}
      >
        {lang('Copy', 'Nakili')}
      </Button>
    </>
  );
  return (
    <Dialog title={lang('Attendance', 'Mahudhurio')} footer={footer}>
      <Loaded resource={report}>
        {() => (
          <pre id="attendanceText" class="message-box" tabIndex={0} aria-label={WORDS.reports()}>
            {text}
          </pre>
        )}
      </Loaded>
    </Dialog>
  );
}

export function showAttendance(workspace: Workspace): void {
  void openDialog(() => <AttendanceDialog workspace={workspace} />);
}
