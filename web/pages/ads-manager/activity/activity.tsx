/*
 * Lists the activity log of the chosen client and opens a drawer for a clicked entry. The response
 * passes through readEntry, which evens out the field names, and gains a key for the table; the
 * untouched entry travels along as raw. Table and drawer therefore read the same prepared fields.
 */
import { platformLabel } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { adsData, perClient } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { openInfoDrawer, stampText } from '../frame/info-drawer.tsx';
import { isAiActor, readEntry } from './activity-rules.ts';

/**
 * The key is the entry's position in the response, as text. It tells rows apart within one
 * response and is no lasting id, so nothing should store it.
 */
type Entry = ReturnType<typeof readEntry> & { key: string };

/**
 * Kept per client, so switching clients makes a new resource instead of showing the former
 * client's log.
 */
const log = perClient(() => adsData.resource('GET /ads-manager/activity'));

const activityWord = () => lang('Activity', 'Shughuli');
const whenWord = () => lang('When', 'Lini');
const actorWord = () => lang('Actor', 'Mtendaji');

/**
 * Platform and status are taken from raw because readEntry does not carry them over. An entry
 * without an action is titled by its type, and failing that as "Event".
 */
function openActivityDrawer({ action, time, actor, target, type, raw }: Entry) {
  return openInfoDrawer(() => ({
    kind: activityWord(),
    title: action || type || lang('Event', 'Tukio'),
    rows: [
      [whenWord(), stampText(time)],
      [actorWord(), actor],
      [lang('Target', 'Kilichohusika'), target],
      [WORDS.type(), type],
      [ADS_WORDS.platform(), platformLabel(raw.platform)],
      [WORDS.status(), raw.status],
    ],
    raw,
  }));
}

export function View() {
  // Calls log() during render, which reads the chosen client's signal, so the view moves to the
  // right resource when the client changes. The table's source below makes the same call and gets
  // the same held resource.
  useFresh(log());
  return (
    <Screen
      title={activityWord()}
      description={lang(
        'Every AI and human action — audited (reuses the Vexla audit service).',
        'Kila hatua ya AI na ya mtu huwekwa kwenye kumbukumbu za ukaguzi za Vexla.',
      )}
    >
      <RecordList<Entry>
        source={partOf(log(), ({ activity, events, items }) =>
          (activity ?? events ?? items ?? []).map((entry, index) => ({ ...readEntry(entry), key: String(index) })),
        )}
        rowKey={({ key }) => key}
        columns={[
          textColumn(lang('Action', 'Hatua'), ({ action }) => action, { strong: true, detail: ({ target }) => target }),
          {
            header: actorWord(),
            // The plain actor text stands beside the cell's markup, so the AI badge is no part of
            // the column's value.
            value: ({ actor }) => actor,
            cell: ({ actor }) => (
              <Row>
                {isAiActor(actor) && <Badge tone="highlight">AI</Badge>}
                {actor}
              </Row>
            ),
          },
          textColumn(whenWord(), ({ time }) => stampText(time), { nowrap: true }),
        ]}
        onRowClick={openActivityDrawer}
        empty={lang('Nothing here yet.', 'Bado hakuna kitu hapa.')}
      />
    </Screen>
  );
}
