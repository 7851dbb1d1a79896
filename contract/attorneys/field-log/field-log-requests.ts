import type { DictationReply, DictationRequest, FieldLogInput, HearingReportInput } from './field-log.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * The `durationMinutes` of a `billable` activity of a case become a billable time entry, with its purpose as the
     * narrative. So do those of an activity that is logged in the case's file.
     */
    'POST /attorneys/activities': { body: FieldLogInput; own: true };
    'POST /attorneys/dictation/fill': { body: DictationRequest; reply: DictationReply; own: true };
    'POST /attorneys/hearings/:hearingId/reports': { body: HearingReportInput };
    'POST /attorneys/hearings/:hearingId/reports/:reportId/publish': { body: {} };
  }
}
