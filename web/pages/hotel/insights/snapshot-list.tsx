/*
 * Shows the daily snapshots of hotel figures, one row per date, with a badge telling whether that
 * day has been sent on. Rows come from the snapshots request, and the figures are read from the
 * kpis object inside the row.
 */
import type { Snapshot } from '#contract/hotel/hotel-requests.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { tabLabel } from '../frame/sections.ts';
import { hotelData } from '../hotel-data.ts';
import { HOTEL_WORDS } from '../terms.ts';

/**
 * The third entry is the badge tone, which sets sent days apart from waiting ones.
 */
const states = vocabulary({ sent: ['Sent', 'Imetumwa', 'success'], pending: ['Pending', 'Inasubiri', 'warning'] });

/**
 * No status field is read: a snapshot counts as sent once sentToAiCpaAt holds a value, and as
 * pending while it is null or empty. The snapshot date doubles as the row key, so the list relies
 * on dates being unique.
 */
export function View() {
  return (
    <Screen
      id="tab-ai-cpa"
      title={tabLabel('ai-cpa')}
      description={lang(
        "Each day's figures go to the AI CPA once the day is over.",
        'Takwimu za kila siku hutumwa kwa AI CPA siku ikiisha.',
      )}
    >
      <RecordList<Snapshot>
        source={hotelData.useList('GET /hotel/snapshots', 'snapshots')}
        rowKey={(snapshot) => snapshot.snapshotDate}
        search={false}
        empty={lang('No snapshots yet', 'Bado hakuna muhtasari')}
        columns={[
          dateColumn(WORDS.date(), (snapshot) => snapshot.snapshotDate, { strong: true }),
          numberColumn(HOTEL_WORDS.occupancy(), ({ kpis }) => kpis.occupancyPct, { format: (share) => `${share}%` }),
          numberColumn(tabLabel('stays'), ({ kpis }) => kpis.reservations),
          numberColumn(lang('Cancellations', 'Zilizoghairiwa'), ({ kpis }) => kpis.cancellations),
          numberColumn(tabLabel('complaints'), ({ kpis }) => kpis.complaints),
          badgeColumn(WORDS.status(), (snapshot) => states.look(snapshot.sentToAiCpaAt ? 'sent' : 'pending')),
        ]}
      />
    </Screen>
  );
}
