/*
 * Declares the assistant's routes: status, sessions, messages, decisions on tool calls, daily
 * usage and CSV exports. A session starts without messages; posting one runs a turn, which may
 * leave pending tool calls in the session. The confirm, reject and complete routes then settle
 * such a call by its id.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { inWords } from '#contract/wording.ts';
import { aiConnection, hasLanguageModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import { downloadReply, reportFile } from '#server/platform/reports/table-report.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { agentSessions, ownSession } from './agent-sessions.ts';
import { listRecords, recordKind } from './agent-tools.ts';
import { completeCall, confirmCall, rejectCall } from './tool-calls.ts';
import { dailyUsage, summaryOf, takeTurn } from './turns.ts';

/**
 * Applies to the decoded bytes: 10,485,760 of them take about 14 million base64 characters in the
 * request.
 */
const MOST_FILE_BYTES = 10 * 1024 * 1024;
/**
 * Counted before sessions without messages are filtered out, so the list can be shorter than this.
 */
const SESSIONS_LISTED = 50;

/**
 * v.object keeps only the keys declared here, so a userId or userRoles in the body never reaches
 * the handler.
 */
const sessionInput = v.object({ activeModule: v.optional(v.string(), '') });

const attachment = v.object({
  filename: v.pipe(v.string(), v.nonEmpty(), v.maxLength(255)),
  mimeType: v.pipe(v.string(), v.maxLength(255)),
  base64Data: v.pipe(
    v.string(),
    v.check(
      (data) => Buffer.byteLength(data, 'base64') <= MOST_FILE_BYTES,
      inBoth(['A file may hold 10 MB at most.', 'Faili linaweza kuwa na MB 10 au chini.']),
    ),
  ),
});

/**
 * Trimming comes before the check for emptiness, so a message of spaces is refused. The length
 * limit also covers the page context that the content may carry.
 */
const questionInput = v.object({
  content: v.pipe(v.string(), v.trim(), v.nonEmpty(), v.maxLength(40_000)),
  attachments: v.optional(v.array(attachment), []),
});

export const aiAgentArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /ai-agent/status', (context) =>
      hasLanguageModel(context)
        ? { status: 'ok', activeProvider: aiConnection.read(context).provider }
        : { status: 'not_configured' },
    ),

    // The body also names a member and roles; only the token's count.
    serve('POST /ai-agent/sessions', { body: sessionInput }, (context) =>
      reply(
        201,
        agentSessions.insert(context, {
          ...context.body,
          userId: context.userId,
          userRoles: context.member.roles,
          messages: [],
        }),
      ),
    ),

    serve('GET /ai-agent/sessions', (context) => ({
      sessions: agentSessions
        .latest(context, SESSIONS_LISTED, { userId: context.userId })
        .filter(({ messages }) => messages.length > 0)
        .map(summaryOf),
    })),

    serve('GET /ai-agent/sessions/:sessionId', (context) => ownSession(context, context.params.sessionId)),

    serve('DELETE /ai-agent/sessions/:sessionId', (context) => {
      // ownSession runs first, so a session of another member is refused before anything is
      // removed.
      agentSessions.remove(context, ownSession(context, context.params.sessionId).sessionId);
      return { ok: true };
    }),

    serve('POST /ai-agent/sessions/:sessionId/messages', { body: questionInput }, (context) =>
      takeTurn(context, context.params.sessionId, context.body.content, context.body.attachments),
    ),

    serve('POST /ai-agent/sessions/:sessionId/confirm/:toolCallId', confirmCall),

    serve('POST /ai-agent/sessions/:sessionId/reject/:toolCallId', rejectCall),

    serve(
      'POST /ai-agent/sessions/:sessionId/complete/:toolCallId',
      { body: v.object({ result: v.unknown() }) },
      (context) => completeCall(context, context.body.result),
    ),

    serve('GET /ai-agent/daily-usage', dailyUsage),

    serve('GET /ai-agent/exports/:fileName', (context) => {
      // The file name only selects a kind: `customers.csv` becomes `customers`, and an unknown
      // name gets a 404. The rows come from the route as the downloading member, at the moment of
      // the download.
      const kind = recordKind(context.params.fileName.replace(/\.csv$/, ''));
      // Listed records lack their empty fields, so a blank is put in to keep each value under its
      // own header.
      const rows = listRecords(context, kind).map((record) => kind.fields.map((field) => record[field] ?? ''));
      return downloadReply(
        reportFile({ title: kind.plural, headers: kind.fields.map(inWords), rows }, 'csv', kind.plural),
      );
    }),
  ],
});
