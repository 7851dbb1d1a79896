/*
 * Turns the structured part of an AI answer into markup for a chat row, preferring a written reply
 * over the intent, operation and data calls.
 */
import type { QueryDescriptor } from '#contract/ai/agent-session.ts';
import { lang } from '#core/language.ts';
import { formatAiResponse } from '#features/ai-answer/formatted-answer.tsx';

export function renderAiQueryDescriptor(descriptor: QueryDescriptor | undefined) {
  if (!descriptor) return <p>{lang('No analysis returned.', 'Hakuna uchambuzi uliorudishwa.')}</p>;
  if (descriptor.aiReply) return formatAiResponse(descriptor.aiReply);
  // The defaults stand in for undefined only. A descriptor with just an endpoint thus reads
  // generate_report, query-to-report and GET, while an empty string would be shown as it is.
  const { parsedIntent = 'generate_report', suggestedOperation = 'query-to-report', safeApiCalls = [] } = descriptor;
  return (
    <>
      <h3>{lang('Analysis', 'Uchambuzi')}</h3>
      <p>
        <strong>{lang('Intent:', 'Lengo:')}</strong> {parsedIntent}
      </p>
      <p>
        <strong>{lang('Suggested operation:', 'Hatua inayopendekezwa:')}</strong> {suggestedOperation}
      </p>
      {safeApiCalls.length > 0 && <h4>{lang('Available data sources', 'Vyanzo vya data vilivyopo')}</h4>}
      {safeApiCalls.map(({ method = 'GET', endpoint }) => (
        <code>
          <strong>{method}</strong> {endpoint}
        </code>
      ))}
    </>
  );
}
