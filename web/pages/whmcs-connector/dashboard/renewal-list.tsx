import type { Renewal } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { ConnectedScreen } from '../frame/connected-screen.tsx';
import { refreshAction } from '../frame/connector.ts';
import { stats, useNewerSnapshot } from './stats.ts';

const kinds = vocabulary({ service: ['Service', 'Huduma', 'info'], domain: ['Domain', 'Kikoa', 'highlight'] });
const renewals = partOf(stats, (snapshot) => snapshot.renewals ?? []);

export function View() {
  useNewerSnapshot();
  return (
    <ConnectedScreen
      id="tab-renewals"
      title={lang('Upcoming Renewals', 'Upyaji Unaokuja')}
      moreActions={[refreshAction(stats.refresh)]}
    >
      <RecordList<Renewal>
        source={renewals}
        rowKey={({ kind, id }) => kind + id}
        empty={lang('Nothing renews in the next 30 days.', 'Hakuna upyaji ndani ya siku 30 zijazo.')}
        columns={[
          textColumn(WORDS.name(), (renewal) => renewal.name, { strong: true }),
          textColumn(lang('Client', 'Mteja'), (renewal) => renewal.clientName),
          dateColumn(lang('Due', 'Inadaiwa'), (renewal) => renewal.dueDate),
          amountColumn(WORDS.amount(), (renewal) => renewal.amount, { currency: (renewal) => renewal.currencyCode }),
          badgeColumn(WORDS.type(), (renewal) => kinds.look(renewal.kind)),
        ]}
      />
    </ConnectedScreen>
  );
}
