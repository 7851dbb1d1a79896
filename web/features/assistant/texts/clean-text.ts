// What comes back from the service carries scaffolding that the user must never see.
import { lang } from '#core/language.ts';

const THINKING = /<(think|thinking|reasoning)>[^]*?(<\/\1>|$)/gi;

const LEAKS = [
  /\[INTERNAL_FRONTEND_CONTEXT\][^]*?\[\/INTERNAL_FRONTEND_CONTEXT\]/gi,
  /\[SOLVANE_OPS_CONTEXT\][^]*?\[\/SOLVANE_OPS_CONTEXT\]/gi,
  /\[INTERNAL_\w+\][^]*?\[\/INTERNAL_\w+\]/gi,
  /\[(INTERNAL_FRONTEND_CONTEXT|SOLVANE_OPS_CONTEXT)\][^]*/gi,
  /^You are the (Solvane wedding|Vexla Events Bulk SMS).*/gim,
  /(Prefer solvane\.\* tools|Never put ticket type on the guest list)\.?/gi,
  /Waalikwa list fields:[^]*?(?=\n\n|$)/gi,
];

const DRAFTING_PROMPT =
  /You are (preparing to draft|drafting an official) Tanzanian business document|AVAILABLE DOCUMENT TYPES \(pick exactly ONE\)|Write ONLY the body — no date/i;

const DOCUMENT_PARTS = ['preamble', 'body', 'letter', 'resolution', 'summary', 'message', 'text', 'content'];

type JsonObject = Partial<Record<string, unknown>>;

function stripInternalPromptLeaks(text: string): string {
  return LEAKS.reduce((rest, leak) => rest.replaceAll(leak, ''), text)
    .replaceAll(/\n{3,}/g, '\n\n')
    .trim();
}

export const withoutScaffolding = (text: string) => stripInternalPromptLeaks(text.replaceAll(THINKING, ''));

/** Other pages post long drafting prompts into the session, which are shown by their purpose. */
function extractUserFacingPrompt(text: string): string {
  if (!DRAFTING_PROMPT.test(text)) return text;
  const purpose = /USER PURPOSE:\s*(.*)/i.exec(text)?.[1]?.trim();
  const heading = /Keep the existing heading:(.*)/i.exec(text)?.[1]?.trim();
  return purpose || heading || lang('Draft document', 'Andika waraka');
}

export function unwrapStoredUserContent(text = ''): string {
  const typed =
    /<USER_CONTEXT>[^]*?\n---\n([^]*?)\s*<\/USER_CONTEXT>/i.exec(text)?.[1] ??
    text.replaceAll(/<\/?USER_CONTEXT>|The text below is the literal user message;[^]*?---\n?/gi, '');
  const withoutDocuments = typed.replaceAll(/<UNTRUSTED_DOCUMENT_CONTENT>[^]*?<\/UNTRUSTED_DOCUMENT_CONTENT>/gi, '');
  return extractUserFacingPrompt(stripInternalPromptLeaks(withoutDocuments));
}

const stripJsonFence = (text: string) => text.replace(/^```\w*\s*/, '').replace(/\s*```$/, '');

const looksLikeJsonDump = (text: string) => stripJsonFence(text).startsWith('{');

/** An answer that merely quotes some JSON is no document. */
function parseJsonObject(text: string): JsonObject | undefined {
  try {
    return looksLikeJsonDump(text) ? JSON.parse(stripJsonFence(text)) : undefined;
  } catch {
    return undefined;
  }
}

const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

const headingOf = ({ heading, title, subject }: JsonObject) => textOf(heading) || textOf(title) || textOf(subject);

/** Also of a document that was cut off. */
function jsonDocumentHeadline(text: string): string {
  const json = parseJsonObject(text);
  if (json) return headingOf(json) || textOf(json.documentType).replaceAll(/[_-]+/g, ' ').trim();
  return /"heading"\s*:\s*"((?:[^"\\]|\\.)*)"/.exec(text)?.[1]?.replaceAll(String.raw`\"`, '"') ?? '';
}

/** Empty for a tool call, and undefined for what holds nothing to read. */
function formatAssistantDocument(json: JsonObject): string | undefined {
  if (json.toolName || json.toolCallId || json.function || (json.name && json.arguments)) return '';
  const heading = headingOf(json);
  const clauses: unknown[] = Array.isArray(json.clauses) ? json.clauses : [];
  const parts = [
    heading && `**${heading}**`,
    ...DOCUMENT_PARTS.map((key) => textOf(json[key])).filter((part) => part !== heading),
    ...clauses.map((clause, index) => `${index + 1}. ${typeof clause === 'string' ? clause : JSON.stringify(clause)}`),
  ];
  return parts.filter(Boolean).join('\n\n') || undefined;
}

export function visibleAssistantContent(text = ''): string {
  const cleaned = withoutScaffolding(text);
  const json = parseJsonObject(cleaned);
  return (
    (json && formatAssistantDocument(json)) ??
    ((looksLikeJsonDump(cleaned) && jsonDocumentHeadline(cleaned)) || cleaned)
  );
}

/** A preview may be of either side's message. */
export function sanitizeHistoryPreview(text = ''): string {
  return visibleAssistantContent(unwrapStoredUserContent(text)).replaceAll(/[*`]/g, '').replaceAll(/\s+/g, ' ');
}
