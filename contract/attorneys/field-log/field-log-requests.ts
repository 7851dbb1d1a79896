import type { DictationReply, DictationRequest, FieldLogInput, HearingReportInput } from './field-log.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /attorneys/activities': { body: FieldLogInput; own: true };
    'POST /attorneys/dictation/fill': { body: DictationRequest; reply: DictationReply; own: true };
    'POST /attorneys/hearings/:hearingId/reports': { body: HearingReportInput };
    'POST /attorneys/hearings/:hearingId/reports/:reportId/publish': { body: {} };
  }
}
