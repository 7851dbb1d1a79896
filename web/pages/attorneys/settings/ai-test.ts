/*
 * Checks the platform's AI by opening a session, sending one fixed question and putting the answer
 * into a message for the connection card. The session has to exist first, since its id addresses
 * the second call. Failed replies at either step become a danger message instead of an exception.
 * The provider only affects the name shown; it is not sent along.
 */
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId, actor, tenantId } from '#core/session/session-store.ts';
import type { CardMessage } from '#features/connection-card.tsx';

const PROVIDER_NAMES: Partial<Record<string, string>> = {
  google: 'Google Gemini',
  openai: 'OpenAI',
  anthropic: 'Anthropic',
  minimax: 'MiniMax',
  openrouter: 'OpenRouter',
  xai: 'xAI',
  nextsms: 'Next SMS',
  beam: 'Beem Africa',
  vexlasms: 'VexlaSMS',
  twilio: 'Twilio',
  clickpesa: 'ClickPesa',
  selcom: 'Selcom',
  azampay: 'AzamPay',
  pesapal: 'Pesapal',
};

/**
 * An unknown key is shown as it is, and an empty or absent one as a dash.
 */
export const providerDisplayName = (key = '') => PROVIDER_NAMES[key] ?? (key || '—');

const QUESTION = 'Reply with exactly one word: READY. This is a connectivity test for Vexla Attorneys Integrations.';

interface Turns {
  messages?: { role?: string; content?: string }[];
}

interface AgentReply extends Turns {
  sessionId?: string;
  reply?: string;
  content?: string;
  message?: string | { content?: string };
  session?: Turns;
}

/**
 * Accepts several reply shapes and takes the first text that is not blank: reply, content,
 * message.content, then the assistant turns from newest to oldest. With a reply of two spaces and
 * the turns "Hi" and "READY", the result is "READY". A message that is a plain string is passed
 * over.
 */
function extractAiReply({ reply, content, message, messages, session }: AgentReply): string {
  const answers = (messages ?? session?.messages)?.filter(({ role }) => role === 'assistant' || role === 'ai') ?? [];
  const texts = [
    reply,
    content,
    typeof message === 'object' ? message.content : '',
    ...answers.map((turn) => turn.content).reverse(),
  ];
  return texts.find((text) => text?.trim())?.trim() ?? '';
}

/** Any answer is a success. */
export async function runAttorneysAiTest(provider = 'google'): Promise<CardMessage> {
  const failed = (text: string): CardMessage => ({ tone: 'danger', text });
  const session = await companyData.call('POST /ai-agent/sessions', {
    body: {
      userId: actingUserId(),
      activeModule: 'attorneys',
      userRoles: actor.peek()?.roles ?? [],
      locale: lang('en', 'sw'),
    },
  });
  if (!session.ok) return failed(failureText(session));
  const { sessionId } = session.data;
  if (!sessionId) return failed(lang('Could not start AI session', 'Imeshindwa kuanzisha mazungumzo na AI'));

  const answer = await companyData.call('POST /ai-agent/sessions/:sessionId/messages', {
    params: { sessionId },
    query: { tenantId: tenantId() },
    body: { content: QUESTION },
  });
  if (!answer.ok) return failed(failureText(answer));
  // If the answer holds no text, one that came with the new session is used, and failing that a
  // general sentence.
  const said =
    extractAiReply(answer.data) ||
    extractAiReply(session.data) ||
    lang('AI responded successfully.', 'AI imejibu vizuri.');
  return { tone: 'success', text: `${lang('AI responded', 'AI imejibu')} · ${providerDisplayName(provider)}: ${said}` };
}
