import { dayAndTimeOf, formatDayFirst } from '#contract/calendar-day.ts';
import type {
  Attendance,
  Card,
  CardStatus,
  ChannelOutcomes,
  SendOutcome,
  SmsAllProgress,
} from '#contract/solvane/card.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { toGuests } from '../words.ts';

export function cardSentLabel({ sentAt, sentChannel = '' }: Card): string {
  if (sentAt && sentChannel !== 'sending') {
    return dotted(
      formatDayFirst(sentAt),
      sentChannel.replace('whatsapp', 'WhatsApp').replace('sms', 'SMS').replace('+', ' + '),
    );
  }
  return sentChannel.startsWith('failed') ? lang('Failed', 'Imeshindikana') : '—';
}

function eatWhen(moment: string): string {
  return dayAndTimeOf(moment).replace(/^\d+-(\d\d)-(\d\d)T(\d\d).*/, `$2/$1 ${lang('at', 'saa')} $3:00`);
}

export function cardSeasonLine({ settings, season }: CardStatus): string {
  if (!settings?.auto) {
    return lang(
      'Card days are off — cards go out by hand only. Turn them on under "Sending schedule".',
      'Siku za kadi zimezimwa — kadi zinatumwa kwa mkono tu. Washa kwenye "Ratiba ya kutuma".',
    );
  }
  if (!season) return lang('Card days need the event’s date.', 'Siku za kadi zinahitaji tarehe ya tukio.');
  if (season.daysLeft < 0)
    return lang('The event has passed — card days are over.', 'Tukio limepita — siku za kadi zimeisha.');
  if (season.active) {
    return lang(
      'Card days are ON: cards go out by themselves (WhatsApp + SMS) · countdown paused · reminders at 16:00 the day before and on the day.',
      'Siku za kadi ZINAENDELEA: kadi zinatumwa zenyewe (WhatsApp + SMS) · countdown imesimamishwa · kumbusho saa 10 jioni kesho na siku ya tukio.',
    );
  }
  const ending = settings.startAt ? '.' : lang(' (3 days before the event).', ' (siku 3 kabla ya tukio).');
  return lang('Card days start ', 'Siku za kadi zinaanza ') + eatWhen(season.opensAt) + ending;
}

export function smsAllLine({ sent, total, failed, left }: SmsAllProgress): string {
  const failures = failed > 0 ? `, ${failed} ${lang('failed', 'zimeshindikana')}` : '';
  return lang(
    `✉ Card SMS to all: ${sent} of ${total} sent${failures} — ${left} to go (60 every 5 minutes, 08:00–20:00).`,
    `✉ SMS ya kadi kwa wote: ${sent} kati ya ${total} zimetumwa${failures} — ${left} zinasubiri (60 kila dakika 5, saa 2 asubuhi – saa 2 usiku).`,
  );
}

function channelsText({ whatsapp, sms }: ChannelOutcomes): string {
  const told = (name: string, outcome: ChannelOutcomes['sms']) =>
    outcome && `${name} ${outcome.ok ? '✓' : `✗ ${outcome.error ?? ''}`}`;
  return dotted(told('WhatsApp', whatsapp), told('SMS', sms));
}

export function sendOutcomeText({ companion, ...own }: SendOutcome): { text: string; hasFailed: boolean } {
  return {
    text: channelsText(own) + (companion ? ` — ${lang('Second: ', 'Mtu wa pili: ')}${channelsText(companion)}` : ''),
    hasFailed: [own.whatsapp, own.sms, companion?.whatsapp, companion?.sms].some((outcome) => outcome && !outcome.ok),
  };
}

/** The asterisks make bold words in WhatsApp. */
export function attendanceText(title: string, { totals, rows }: Attendance): string {
  const {
    attendedPersons: people,
    allowedPersons: allowed,
    cards,
    cardsCame,
    cardsPartial: halves,
    cardsAbsent,
  } = totals;
  const came = rows.filter(({ kind, attended }) => kind !== 'family' && attended > 0);
  return [
    `*${toGuests('ATTENDANCE', 'IDADI YA WALIOHUDHURIA')}*`,
    title,
    '',
    toGuests(`Attended: ${counted(people, 'person', 'people')}`, `Waliohudhuria: watu ${people}`) +
      (allowed ? toGuests(` of ${allowed} with cards`, ` kati ya ${allowed} walioalikwa kwa kadi`) : ''),
    dotted(
      toGuests(`Cards: ${cardsCame + halves}/${cards} used`, `Kadi: ${cardsCame + halves}/${cards} zimetumika`) +
        (halves ? ` (${halves} ${toGuests('Double with 1 only', 'za Double mtu 1 tu')})` : ''),
      `${cardsAbsent} ${toGuests('did not come', 'hawajaja')}`,
    ),
    ...rows
      .filter(({ kind }) => kind === 'family')
      .map((row) => `${row.displayName}: ${row.attended}/${row.allowed} ${toGuests('in', 'wameingia')}`),
    ...(came.length > 0 ? ['', `*${toGuests('WHO CAME', 'WALIOKUJA')}*`] : []),
    ...came.map(
      (row, place) =>
        `${place + 1}. ${row.displayName}${row.shortNo ? ` (No ${row.shortNo})` : ''} — ${row.attended}/${row.allowed || row.attended}`,
    ),
  ].join('\n');
}
