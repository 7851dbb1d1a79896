/*
 * Lists the hotel's audit events in a read-only table: when, who, what was done, to which kind of
 * record, and the details. The rows come from the audit-log request, and two vocabularies turn the
 * stored action and entity codes into English or Swahili wording. The screen holds no state of its
 * own.
 */
import type { AuditEvent } from '#contract/hotel/hotel-requests.ts';
import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { tabLabel } from '../frame/sections.ts';
import { hotelData } from '../hotel-data.ts';

/**
 * Keys must match the action text in the events exactly, spaces included, which is why some are
 * quoted. The pair holds the English and then the Swahili wording. Key and wording may differ:
 * in-progress is shown as started.
 */
const actions = vocabulary({
  created: ['created', 'imeongezwa'],
  updated: ['updated', 'imebadilishwa'],
  deleted: ['deleted', 'imefutwa'],
  cancelled: ['cancelled', 'imeghairiwa'],
  'marked as no-show': ['marked as no-show', 'hakufika'],
  'room assigned': ['room assigned', 'chumba kimepangwa'],
  'deposit taken': ['deposit taken', 'amana imepokelewa'],
  'checked in': ['checked in', 'mgeni ameingia'],
  restored: ['restored', 'imerejeshwa'],
  confirmed: ['confirmed', 'uthibitisho umetumwa'],
  charged: ['charged', 'imetozwa'],
  split: ['split', 'imegawanywa'],
  paid: ['paid', 'imelipwa'],
  refunded: ['refunded', 'pesa zimerudishwa'],
  opened: ['opened', 'imefunguliwa'],
  reopened: ['reopened', 'imefunguliwa tena'],
  closed: ['closed', 'imefungwa'],
  'in-progress': ['started', 'imeanza'],
  done: ['done', 'imekamilika'],
  resolved: ['resolved', 'limetatuliwa'],
});

/**
 * Keys are the entity codes carried by the events, underscores included, so room_type is shown as
 * Room type. Only the label is used here, whereas actions go through look to fill a badge.
 */
const entities = vocabulary({
  reservation: ['Reservation', 'Nafasi'],
  folio: ['Folio', 'Bili'],
  guest: ['Guest', 'Mgeni'],
  complaint: ['Complaint', 'Lalamiko'],
  room: ['Room', 'Chumba'],
  room_type: ['Room type', 'Aina ya chumba'],
  rate_plan: ['Rate plan', 'Mpango wa bei'],
  task: ['Task', 'Kazi ya usafi'],
  ticket: ['Ticket', 'Tiketi'],
  shift: ['Shift', 'Zamu'],
});

/**
 * The phone options set the role of a column on small screens: the entity serves as the title
 * there, not the user or the action.
 */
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
          badgeColumn(lang('Action', 'Kitendo'), (event) => actions.look(event.action)),
          textColumn(lang('Entity', 'Rekodi'), (event) => entities.label(event.entity), { phone: 'title' }),
          textColumn(lang('Details', 'Maelezo'), (event) => event.details, { width: '300px', phone: 'wide' }),
        ]}
      />
    </Screen>
  );
}
