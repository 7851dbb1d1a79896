/*
 * Shows the visa records as a table and lets the user add, edit, re-status or delete them. View
 * keeps the data fresh and hands the visas resource to RecordList, which draws the columns and the
 * row menu. Edits open the dialog from visa-dialog.tsx, while status changes and deletion send
 * their request straight from the menu.
 */
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import type { ServedVisa } from '#contract/recruiting/follow-up-requests.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { countryText } from '../countries.tsx';
import { candidates } from '../recruiting-records.ts';
import { failed } from '../recruiting-terms.ts';
import { editVisa, openNewVisa, VISA_STATUSES, VISA_TYPES, visas } from './visa-dialog.tsx';

const WARN_WITHIN_DAYS = 30;

/**
 * Marks dates that are near or past. With 31 days left the date is plain; from 30 down to 0, the
 * day of expiry itself, it is a strong warning; at -1 it turns to danger. A visa without an expiry
 * date shows a dash and never reaches the day count.
 */
function expiryCell({ expiryDate }: ServedVisa) {
  if (!expiryDate) return '—';
  const daysLeft = daysBetween(today(), calendarDay(expiryDate));
  const date = formatCalendarDate(expiryDate);
  if (daysLeft > WARN_WITHIN_DAYS) return date;
  return (
    <Text strong tone={daysLeft < 0 ? 'danger' : 'warning'}>
      {date}
    </Text>
  );
}

/**
 * A function, so the headings are worded at each render and not once at import. In the last column
 * cell must follow the spread, or the plain date cell would win over expiryCell.
 */
const columns = (): Column<ServedVisa>[] => [
  textColumn(lang('Person', 'Mtu'), (visa) => visa.personName, { strong: true }),
  textColumn(lang('Nationality', 'Uraia'), (visa) => countryText(visa.nationality)),
  textColumn(lang('Destination', 'Anakokwenda'), (visa) => countryText(visa.country)),
  textColumn(WORDS.type(), (visa) => VISA_TYPES.label(visa.visaType)),
  badgeColumn(WORDS.status(), (visa) => VISA_STATUSES.look(visa.status)),
  textColumn(lang('Permit #', 'Namba ya Kibali'), (visa) => visa.permitNumber),
  dateColumn(lang('Issued', 'Imetolewa'), (visa) => visa.issueDate),
  { ...dateColumn(lang('Expiry', 'Kuisha'), (visa: ServedVisa) => visa.expiryDate), cell: expiryCell },
];

/**
 * Builds the menu for one row: edit, then an entry for each status with the present one checked,
 * then delete. The status heading hangs on the first entry alone, so it appears once above the
 * group.
 */
function rowActions(visa: ServedVisa): Action[] {
  return [
    { label: WORDS.edit(), run: () => editVisa(visa) },
    ...VISA_STATUSES.options().map(({ value, label }, index) => ({
      label,
      heading: index === 0 ? WORDS.status() : undefined,
      checked: value === visa.status,
      run: () =>
        runRequest({
          // Sends the status alone, unlike the dialog, so a quick change does not carry the other
          // fields along.
          request: () => hrData.call('PATCH /hr-payroll/visas/:visaId', { params: visa, body: { status: value } }),
          failure: failed(),
        }),
    })),
    {
      label: WORDS.delete(),
      danger: true,
      startsGroup: true,
      // Deletion is the one menu request that asks first. The call is wrapped in a function so
      // that it does not start while the question is still open.
      run: () =>
        runRequest({
          confirm: lang(`Delete the visa record of ${visa.personName}?`, `Futa rekodi ya viza ya ${visa.personName}?`),
          request: () => hrData.call('DELETE /hr-payroll/visas/:visaId', { params: visa }),
          failure: failed(),
        }),
    },
  ];
}

export function View() {
  useFresh(visas);
  // The table reads nothing from candidates; the dialogs opened from here have a candidate picker.
  useFresh(candidates);
  return (
    <Screen
      id="rec-view-visa"
      title={lang('Visa & Work Permits', 'Viza na Vibali vya Kazi')}
      description={lang('International mobility tracking', 'Ufuatiliaji wa wafanyakazi wa kimataifa')}
      mainAction={{ label: lang('Add Visa', 'Ongeza Viza'), run: () => openNewVisa() }}
    >
      <RecordList
        source={visas}
        rowKey={(visa) => visa.visaId}
        columns={columns()}
        rowActions={rowActions}
        empty={lang('No visa / work-permit records yet.', 'Bado hakuna rekodi za viza wala vibali vya kazi.')}
      />
    </Screen>
  );
}
