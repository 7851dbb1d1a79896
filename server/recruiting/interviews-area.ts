/*
 * Schedules interviews, records how they turn out, and answers the routes for video services. A
 * new interview is stored as scheduled, then noted in the history and, if it carries an
 * invitation, mailed to the candidate. Later changes go through the status route, because the
 * generic update and delete are left out. No video service is connected, so those routes list
 * every provider as unconfigured or refuse.
 */
import * as v from 'valibot';
import { interviewInput, interviewStatus, videoProvider, type Interview } from '#contract/recruiting/interview.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInEnglish } from '#server/platform/status-words.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { noteActivity } from './activity.ts';
import { candidates, requisitions } from './records.ts';

const interviews = defineCollection<Interview, 'interviewId'>({
  name: 'recruiting-interviews',
  module: 'hr_payroll',
  noun: 'interview',
  idField: 'interviewId',
});

/**
 * The verbs agree with "usaili", so the job words in `activity.ts` cannot be used here: a
 * cancelled interview is 'umeghairiwa', a cancelled job 'imeghairiwa'.
 */
const SWAHILI_STATUSES = { scheduled: 'umepangwa', completed: 'umekamilika', cancelled: 'umeghairiwa' };

/**
 * Used as `afterSave`. With the generic update left out it runs for new interviews only, which is
 * why it has no check for an earlier record. If updates were ever served, each one would be noted
 * and mailed as a new interview.
 */
function announceInterview(context: TenantContext, interview: Interview): void {
  const { fullName, email } = candidates.get(context, interview.candidateId);
  const { title } = requisitions.get(context, interview.requisitionId);
  noteActivity(context, interview, 'interview_scheduled', [
    `Interview scheduled with ${fullName}`,
    `Usaili na ${fullName} umepangwa`,
  ]);
  // The history entry is made either way. An interview without invitation text sends no mail, so a
  // missing address matters only past this point.
  if (!interview.invitation) return;
  if (!email)
    refuse(400, 'email_missing', [
      'The candidate has no e-mail address for the invitation.',
      'Mwombaji hana barua pepe ya kutumiwa mwaliko.',
    ]);
  dispatchMessage(
    context,
    { channel: 'email', to: email, subject: `Interview: ${title}`, text: interview.invitation },
    { messageGroup: 'recruiting-interview' },
  );
}

/**
 * Only the exact word 'zoom' is answered as Zoom; any other service in the path is answered as
 * Google Meet.
 */
const refuseService = (service: string) => refuseAsNotConfigured(service === 'zoom' ? 'Zoom' : 'Google Meet');

export const interviewsArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(interviews, {
      path: '/hr-payroll/interviews',
      listKey: 'interviews',
      omit: ['update', 'delete'],
      body: interviewInput,
      // The latest appointment comes first: 10 May stands before 3 May.
      sort: (first, second) => Date.parse(second.scheduledAt) - Date.parse(first.scheduledAt),
      prepare(_context, input) {
        // This call must throw, since nothing returns after it; otherwise the interview would be
        // stored with a mode that no service can carry out.
        if (input.mode === 'in_app_video') refuseAsNotConfigured('A video-meeting service');
        return { ...input, status: 'scheduled' as const };
      },
      afterSave: announceInterview,
    }),

    serve(
      'POST /hr-payroll/interviews/:interviewId/status',
      { body: v.object({ status: interviewStatus }) },
      (context) => {
        // The updated record is used from here on, so the note names the new status. Setting the
        // same status twice makes two notes.
        const interview = interviews.update(context, context.params.interviewId, context.body);
        const { fullName } = candidates.get(context, interview.candidateId);
        noteActivity(context, interview, 'interview_changed', [
          `Interview with ${fullName} ${statusInEnglish(interview.status)}`,
          `Usaili na ${fullName}: ${SWAHILI_STATUSES[interview.status]}`,
        ]);
        return interview;
      },
    ),

    serve('GET /hr-payroll/integrations/video/connections', () => ({
      connections: videoProvider.options.map((provider) => ({ provider, connected: false, configured: false })),
    })),
    serve('GET /hr-payroll/integrations/:service/start', ({ params }) => refuseService(params.service)),
    serve('DELETE /hr-payroll/integrations/:service', ({ params }) => refuseService(params.service)),
  ],
});
