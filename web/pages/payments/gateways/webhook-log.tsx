/*
 * Lists the calls that the payment gateways have made to the server. readEvents fetches them and
 * gives each a key, which the table needs to tell its rows apart. The status badge joins two
 * separate readings of a call: its words come from the recorded status and its colour from the
 * HTTP code.
 */
import type { CallbackEvent } from '#contract/payments/collection.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, codeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { gatewayName } from '../payment-labels.ts';

/**
 * Every served field may be missing, so the columns fall back from one to another. Only the key is
 * certain.
 */
type LoggedCall = Partial<CallbackEvent> & { key: string };

/** Not every server numbers the calls, so a call's place in the log stands for its id. */
async function readEvents() {
  const events = await companyData.rows('GET /payments/gateways/callback-events', 'events?');
  // An event without an id in third place gets the key "2". Such a key belongs to the place and
  // not to the event, so it may mean another call after the next read.
  return mapResult(events, (all) => all.map((event, place) => ({ ...event, key: event.eventId ?? String(place) })));
}

/**
 * 200 gives success, 302 and 404 a warning, 503 danger. A call with no code, or with 0, gets a
 * warning too, and must be caught first, because 0 would pass as below 300.
 */
function toneOf({ httpStatus }: LoggedCall): Tone {
  if (!httpStatus) return 'warning';
  if (httpStatus < 300) return 'success';
  return httpStatus >= 500 ? 'danger' : 'warning';
}

/**
 * An unfamiliar status is shown as it came, and a missing or empty one reads "OK". The code is not
 * looked at here, so "Processed" can stand on a badge in the danger tone.
 */
function resultOf({ status }: LoggedCall): string {
  if (status === 'processed') return lang('Processed', 'Imeshughulikiwa');
  if (status === 'duplicate') return lang('Repeated', 'Imerudiwa');
  return status || 'OK';
}

export function View() {
  const events = useResource(readEvents);
  return (
    <Screen
      id="tab-webhooks"
      title={lang('Webhook logs', 'Kumbukumbu za webhook')}
      description={lang('What the gateways have reported.', 'Taarifa zilizotumwa na njia za malipo.')}
    >
      <RecordList<LoggedCall>
        source={events}
        rowKey={(event) => event.key}
        columns={[
          dateColumn(lang('Received', 'Imepokelewa'), (event) => event.receivedAt ?? event.createdAt, {
            withTime: true,
          }),
          textColumn(lang('Event', 'Tukio'), (event) => event.eventType || event.type || 'callback', {
            phone: 'title',
          }),
          textColumn(lang('Provider', 'Mtoa huduma'), (event) => gatewayName(event.provider)),
          codeColumn(WORDS.reference(), (event) => event.reference || event.sessionId),
          numberColumn('HTTP', (event) => event.httpStatus),
          numberColumn(lang('Duration', 'Muda'), (event) => event.durationMs, { format: (time) => `${time}ms` }),
          badgeColumn(WORDS.status(), (event) => ({ label: resultOf(event), tone: toneOf(event) })),
        ]}
        failed={lang('Failed to load webhook logs.', 'Imeshindwa kupakia kumbukumbu za webhook.')}
        empty={lang('No webhook events recorded yet.', 'Bado hakuna matukio ya webhook yaliyorekodiwa.')}
      />
    </Screen>
  );
}
