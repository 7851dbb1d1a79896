import type { AuditEvent } from '#contract/hotel/hotel-requests.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { tabLabel } from '../frame/sections.ts';
import { hotelData } from '../hotel-data.ts';

export function View() {
  return (
    <Screen id="tab-audit-log" title={tabLabel('audit-log')}>
      <RecordList<AuditEvent>
        source={hotelData.useList('GET /hotel/audit-log', 'events')}
        rowKey={(event) => event.auditId}
        empty={lang('No audit events recorded', 'Hakuna matukio yaliyorekodiwa')}
        columns={[
          dateColumn(lang('Time', 'Muda'), (event) => event.timestamp, { withTime: true, phone: 'double' }),
          textColumn(lang('User', 'Mtumiaji'), (event) => event.userName),
          badgeColumn(lang('Action', 'Kitendo'), (event) => ({ label: event.action })),
          textColumn(lang('Entity', 'Rekodi'), (event) => inWords(event.entity), { phone: 'title' }),
          textColumn(lang('Details', 'Maelezo'), (event) => event.details, { width: '300px', phone: 'wide' }),
        ]}
      />
    </Screen>
  );
}
