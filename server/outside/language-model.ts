// The local server has no model. This sandbox answers by rules, which each module keeps beside its own routes.
import type { AgentAttachment, AgentMessage } from '#contract/ai/agent-session.ts';
import type { AiConnection } from '#contract/ai/provider-connection.ts';
import { inBoth } from '#contract/both-languages.ts';
import { holdsModule, isCashierOf, type ModuleRule } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { readable } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

const SANDBOX_NOTE = inBoth([
  'Sandbox answer: made by fixed rules, not by an AI model.',
  'Jibu la majaribio: limetengenezwa kwa kanuni maalum, si kwa modeli ya AI.',
]);
const CHARACTERS_IN_A_TOKEN = 4;

export const aiConnection = defineCompanyValue<AiConnection & { sealedKey?: string | undefined }>(
  'ai-provider',
  {},
  { inBackups: false },
);

/** One record for each answer. It outlives its conversation. */
export const modelUsage = defineCollection<{ usageId: string; inputTokens: number; outputTokens: number }, 'usageId'>({
  name: 'ai-agent-usage',
  module: 'ai_agent',
  noun: 'usage record',
  idField: 'usageId',
});

/** The model answers once the company has saved an AI key. */
export function hasLanguageModel(context: TenantContext): boolean {
  return Boolean(aiConnection.read(context).sealedKey);
}

export const tokensIn = (value: unknown) => Math.ceil((JSON.stringify(value) ?? '').length / CHARACTERS_IN_A_TOKEN);

/**
 * One request to the model: `askModel(context, product, describeProduct)`. It refuses without a key, counts the usage,
 * and gives the rule's answer with the `sandboxNote` that must reach the user.
 */
export function askModel<Prompt, Answer extends object>(
  context: TenantContext,
  prompt: Prompt,
  rule: (prompt: Prompt) => Answer,
): Answer & { sandboxNote: string } {
  if (!hasLanguageModel(context))
    refuse(409, 'not_configured', [
      'An AI model is not configured yet. Save an AI key in Settings → Integrations.',
      'Modeli ya AI bado haijawekwa. Hifadhi ufunguo wa AI kwenye Mipangilio → Miunganisho.',
    ]);
  const answer = rule(prompt);
  modelUsage.insert(context, { inputTokens: tokensIn(prompt), outputTokens: tokensIn(answer) });
  return { ...answer, sandboxNote: SANDBOX_NOTE };
}

export interface ChatAnswer {
  /** Markdown. */
  text: string;
  /** The text goes into a document as it stands, so no note may follow it. */
  isVerbatim?: boolean;
  /** Tools of `server/ai-agent/agent-tools.ts`. One that only reads is run at once; any other waits for approval. */
  calls?: { name: string; arguments: Record<string, unknown>; result?: unknown }[];
}

/** The latest question, which alone has its files and the description of the page that it was asked on. */
export interface ChatTurn extends AgentMessage {
  pageContext?: string | undefined;
  files?: AgentAttachment[];
}

export interface ChatRule {
  /** Tried on the latest question; name its words in English and Swahili. */
  asks: RegExp;
  /** Shown when no rule knows a question. A rule for a page's own prompts has none. */
  example?: string;
  /** The member needs one of these, as for the routes that show the same records. */
  modules: ModuleRule;
  answer(context: MemberContext, question: RegExpExecArray, conversation: readonly ChatTurn[]): ChatAnswer;
}

const chatRules: ChatRule[] = [];

/** Call this in a file named `*-chat-rules.ts`: the server finds and loads those by itself. */
export function defineChatRules(rules: readonly ChatRule[]): readonly ChatRule[] {
  chatRules.push(...rules);
  return rules;
}

/** Of several rules that fit, the one that matches most of the question answers. */
function answerByRules(context: MemberContext, conversation: readonly ChatTurn[]): ChatAnswer {
  const open = chatRules.filter(({ modules }) => holdsModule(context, modules) && !isCashierOf(context, modules));
  const [best] = open
    .flatMap((rule) => {
      const question = rule.asks.exec(conversation.at(-1)?.content ?? '');
      return question ? [{ rule, question }] : [];
    })
    .toSorted((first, second) => second.question[0].length - first.question[0].length);
  if (best) return best.rule.answer(context, best.question, conversation);
  return {
    text: [
      inBoth(['I have no rule for that question.', 'Sina kanuni ya swali hilo.']),
      ...open.flatMap(({ example }) => (example ? `- ${example}` : [])),
    ].join('\n'),
  };
}

export function answerChat(context: MemberContext, conversation: readonly ChatTurn[]): ChatAnswer {
  const { sandboxNote, ...answer } = askModel(context, conversation, () => answerByRules(context, conversation));
  return { ...answer, text: readable(answer.isVerbatim ? answer.text : `${answer.text}\n\n${sandboxNote}`) };
}

/** A table for an answer's text. Numbers are grouped in thousands. */
export function markdownTable(headers: readonly string[], rows: readonly (readonly (string | number)[])[]): string {
  const cellText = (cell: string | number) => cell.toLocaleString('en-US').replaceAll(/[|\r\n]/g, ' ');
  return [headers, headers.map(() => '---'), ...rows].map((row) => `| ${row.map(cellText).join(' | ')} |`).join('\n');
}
