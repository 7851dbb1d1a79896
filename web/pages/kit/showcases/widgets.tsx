/*
 * Brings together larger widgets with sample data: an activity drawer, photo capture, an employee
 * form, a drop zone for images and a bookings calendar. Photo capture and the drop zone write to
 * one shared `picture` signal, so the preview shows whichever finished last. Most calendar and
 * drawer actions just raise a toast naming what was chosen, while changing the month updates the
 * signal that the calendar reads.
 */
import { useSignal } from '@preact/signals';
import { addDays, today } from '#contract/calendar-day.ts';
import { succeed } from '#core/requests/request.ts';
import { VexlaHrEmployee } from '#features/hr/add-employee.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { AdDrawer, type ActivityContent } from '#widgets/activity-drawer/activity-drawer.tsx';
import type { BookingItem } from '#widgets/bookings-calendar/booking-rules.ts';
import { BookingsCalendar } from '#widgets/bookings-calendar/bookings-calendar.tsx';
import { capturePhoto } from '#widgets/photo-capture/photo-capture.tsx';
import { ACCEPT_MIME, readTransparentImage, TransparencyHint } from '#widgets/transparent-image/transparent-image.tsx';

/**
 * Dates are worked out once, at module load, so they do not move if the page stays open past
 * midnight. The entries differ in shape on purpose of display: the hearing has a start and end
 * time today, while the leave and the task carry a day alone. The task starts six days back, so
 * early in a month it falls in the previous one.
 */
const BOOKINGS: BookingItem[] = [
  {
    id: 'hearing:1',
    kind: 'Hearing',
    title: 'Mushi v. Bahari Ltd',
    startsAt: `${today()}T09:05`,
    endsAt: `${today()}T11:00`,
    location: 'Kisutu',
    status: 'ADJOURNED',
    source: 'attorneys',
    matterId: 'matter-1',
    assigneeNames: ['Asha Mwinyi'],
    canNotify: true,
  },
  { id: 'leave:1', kind: 'leave', title: 'Juma Mrisho', startsAt: today(), href: '/kit/' },
  { id: 'task:1', kind: 'task', title: 'File VAT return', startsAt: addDays(today(), -6), editable: true },
];

/**
 * The two rows use different parts of the content type: the first has a date, a `meta` amount and
 * a labelled link, the second an icon and a note. The stats mix a preformatted string with a plain
 * number.
 */
const LOAN: ActivityContent = {
  hero: { icon: '🏦', name: 'Working capital loan', sub: '16% a year', status: 'active', statusLabel: 'Active' },
  stats: [
    { label: 'Repaid', value: 'TZS 4,000,000', tone: 'good' },
    { label: 'Missed payments', value: 0 },
  ],
  actions: [{ label: 'Record repayment', primary: true, onClick: () => toast('Repayment', 'info') }],
  rows: [
    { date: '2024-03-05', name: 'Drawdown', meta: 'TZS 20,000,000', href: '/icon.svg', linkLabel: 'Bank advice' },
    {
      icon: '📎',
      name: 'Unsafe attachment',
      note: 'Its address is a script, so it gets no link.',
      href: 'javascript:void 0',
    },
  ],
};

export function Showcase() {
  // Starts as a full day, not just a year and month; afterwards it holds whatever the calendar
  // passes to `onMonth`.
  const month = useSignal(today());
  // Starts undefined, and null is allowed as a result. The preview is drawn for a non-empty string
  // alone.
  const picture = useSignal<string | null | undefined>(undefined);

  // Both image handlers assign after their promise resolves, so the old picture stays visible
  // meanwhile and a null result removes it. The drop zone handler takes the first file of the list
  // and ignores the rest.
  return (
    <>
      <Card>
        <Row>
          <Button
            onClick={() =>
              AdDrawer.openWithLoader({ title: 'CRDB Bank', subtitle: 'Loan activity' }, async () => succeed(LOAN))
            }
          >
            Activity drawer
          </Button>
          <Button onClick={async () => (picture.value = await capturePhoto({ title: 'Passport photo' }))}>
            Photo capture
          </Button>
          <Button
            onClick={() =>
              void VexlaHrEmployee.openCreate({ fullName: 'Juma Kondo', jobTitle: 'Driver', department: 'Fleet' })
            }
          >
            Add a driver
          </Button>
        </Row>
        <DropZone
          title="Company seal"
          accept={ACCEPT_MIME}
          onFiles={async ([file]) => (picture.value = await readTransparentImage(file, 'Company seal'))}
        />
        <TransparencyHint />
        {picture.value && <img src={picture.value} alt="Accepted picture" width={120} />}
      </Card>
      <BookingsCalendar
        month={month.value}
        onMonth={(next) => (month.value = next)}
        items={BOOKINGS}
        onCreate={(day) => toast(`Create on ${day}`, 'info')}
        onMatter={(matterId) => toast(`Open ${matterId}`, 'info')}
        onResend={({ id }) => toast(`Resend ${id}`, 'info')}
      />
    </>
  );
}
