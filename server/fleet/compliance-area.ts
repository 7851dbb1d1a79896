/*
 * Keeps the expiry status of compliance documents up to date and reminds the company of documents
 * and services that fall due. Two scheduled jobs find what is due and hand it to one function,
 * which files a reminder and, if an address is set, sends an email. Each reminder is keyed by its
 * occasion, so repeated runs don't repeat it. Saving a document works out its status with the same
 * warning period as the scheduled job.
 */
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today, formatDayFirst } from '#contract/calendar-day.ts';
import {
  currentDocuments,
  EXPIRY_WARNING_DAYS,
  expiryStatus,
  SERVICE_WARNING_KM,
  serviceMileage,
} from '#contract/fleet/fleet-rules.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { onceFor } from '#server/platform/scheduler.ts';
import { recordsOf, reminders, settingValue } from './fleet-store.ts';
import { changeRecord, defineRegister } from './register.ts';
import { latestMileage } from './vehicle-mileage.ts';

const documentWarningDays = (context: TenantContext) =>
  settingValue(context, 'fleet', 'documentReminderDays', EXPIRY_WARNING_DAYS);
const plateOf = (context: TenantContext, vehicleId: string | undefined) =>
  recordsOf('vehicle').find(context, vehicleId)?.plateNumber;

/** The body holds only names and a day, which need no translation: "Oil change · T 100 AAA · 31/12/2026". */
function remind(
  context: TenantContext,
  occasion: string,
  eventName: string,
  title: string,
  facts: (string | undefined)[],
): void {
  const body = facts.filter(Boolean).join(' · ');
  // The occasion must hold whatever should allow a new reminder, such as a new due date. The
  // stored reminder and the email share one key, so neither is repeated without the other.
  onceFor(context, `tarvolt:${occasion}`, () => {
    const to = settingValue(context, 'fleet', 'reminderEmail', '');
    reminders.insert(context, { eventName, title, body, channel: to ? 'email' : 'in_app' });
    if (to) context.outbox.send({ channel: 'email', to, subject: title, text: body });
  });
}

function remindOfDocuments(context: TenantContext): void {
  const warningDays = documentWarningDays(context);
  // There is no lower bound, so documents long expired are found too. A document with a status
  // other than these three is left alone.
  const due = recordsOf('compliance_document').list(context, {
    expiresAt: { to: addDays(today(), warningDays) },
    status: { in: ['valid', 'expiring', 'expired'] },
  });
  // Chosen from all documents, not just those due: a renewal that expires after the warning period
  // must be seen too, or the document it replaces could pass for the current one.
  const current = new Set(
    currentDocuments(recordsOf('compliance_document').list(context)).map(
      ({ complianceDocumentId }) => complianceDocumentId,
    ),
  );
  for (const { complianceDocumentId: id, expiresAt, status, documentType = 'document', vehicleId, driverName } of due) {
    const reached = expiryStatus(expiresAt, warningDays);
    // A document already marked expired keeps that status here, even if a changed warning period
    // or date would now give another.
    if (status !== reached && status !== 'expired')
      changeRecord(context, 'compliance_document', id, { status: reached });
    // Comes after the status change, so statuses stay right for replaced documents and for
    // companies that have turned reminders off.
    if (!current.has(id) || !settingValue(context, 'fleet', 'documentRemindersEnabled', true)) continue;
    // With the date and the status in the key, a document reminds once as expiring and once more
    // as expired, and a new expiry date starts afresh.
    remind(context, `${id}:${expiresAt}:${reached}`, 'document_expiry', `Document ${reached}`, [
      documentType.replaceAll('_', ' '),
      plateOf(context, vehicleId) ?? driverName,
      formatDayFirst(expiresAt),
    ]);
  }
}

/** By day and by mileage, whichever comes first: each reminds once. */
function remindOfServices(context: TenantContext): void {
  if (!settingValue(context, 'fleet', 'maintenanceRemindersEnabled', true)) return;
  const horizon = addDays(today(), settingValue(context, 'fleet', 'maintenanceReminderDays', 7));
  const warningKm = settingValue(context, 'fleet', 'maintenanceReminderKm', SERVICE_WARNING_KM);
  for (const schedule of recordsOf('maintenance_schedule').list(context)) {
    const { scheduleId, scheduleName, nextDueDate, vehicleId } = schedule;
    const dueAt = serviceMileage(schedule);
    const tell = (due: string, occasion: string | number) =>
      remind(
        context,
        `${scheduleId}:${occasion}`,
        'maintenance_due',
        inBoth(['Maintenance due', 'Matengenezo yanahitajika']),
        [scheduleName, plateOf(context, vehicleId), due],
      );
    // The two checks are independent, so a service due both by day and by mileage gives two
    // reminders. A date already past counts as due.
    if (nextDueDate && nextDueDate <= horizon) tell(formatDayFirst(nextDueDate), nextDueDate);
    // With a service due at 50,000 km and a warning of 500 km, this holds from 49,500 km on. The
    // due mileage is the key, so driving further does not remind again.
    if (dueAt && latestMileage(context, vehicleId) >= dueAt - warningKm)
      tell(`${dueAt.toLocaleString('en-US')} km`, dueAt);
  }
}

export const complianceArea = defineArea({
  modules: ['tarvolt360'],
  dueWork: [remindOfDocuments, remindOfServices],
  routes: [
    defineRegister('compliance_document', {
      // An edit that leaves the expiry date alone adds no status of its own. A new document or a
      // changed date gets its status from the date.
      prepare: (context, { expiresAt }, before) =>
        before && before.expiresAt === expiresAt
          ? {}
          : { status: expiryStatus(expiresAt, documentWarningDays(context)) },
    }),
    defineRegister('fleet_incident', { status: 'reported' }),
  ],
});
