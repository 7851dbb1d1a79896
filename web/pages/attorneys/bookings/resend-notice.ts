/*
 * Sends an appointment's notice again after a confirmation, and tells the user whether it really
 * went out.
 */
import type { Appointment } from '#contract/attorneys/appointment.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';

function tellOutcome({ notified }: { notified?: number }): void {
  // Zero and an absent count both take the warning branch: the request may succeed although nobody
  // was notified.
  if (notified) toast(lang('Notification sent to the assigned people.', 'Arifa imetumwa kwa wahusika.'));
  else {
    const text = lang(
      "The notification was not sent. Check the assigned people's email and WhatsApp number, and that appointment notifications are on.",
      'Arifa haikutumwa. Angalia barua pepe na namba za WhatsApp za wahusika, na kwamba arifa za miadi zimewashwa.',
    );
    toast(text, 'warning');
  }
}

export function resendAppointmentNotice({ appointmentId }: Appointment) {
  return runRequest({
    confirm: lang(
      'Send this appointment again to the assigned people by email and WhatsApp?',
      'Tuma miadi hii tena kwa wahusika kwa barua pepe na WhatsApp?',
    ),
    // The outcome is told here and no success text is given to runRequest, since an ok answer
    // alone does not prove that a notice was sent. The result is still returned, so a failed call
    // reaches the failure handler.
    async request() {
      const params = { appointmentId };
      const sent = await firm.call('POST /attorneys/appointments/:appointmentId/notify', {
        params,
        body: {},
        sends: true,
      });
      if (sent.ok) tellOutcome(sent.data);
      return sent;
    },
    failure: firmFailure(),
  });
}
