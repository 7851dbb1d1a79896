import { batch, computed, signal } from '@preact/signals';
import type { ToolCall, TurnUsage } from '#contract/ai/agent-session.ts';
import { writeForTab } from '#core/storage/storage.ts';
import { keptOnPage } from '#core/unsaved-work.ts';
import { randomUuid } from '#core/uuid.ts';

const NO_USAGE: TurnUsage = { inputTokens: 0, outputTokens: 0, costTzs: 0 };

/** A tool call with one name for each field. */
export interface PanelCall extends Pick<ToolCall, 'requiresConfirmation' | 'result' | 'error'> {
  id: string;
  name: string;
  arguments: Record<string, unknown>;
  status: string;
}

export interface PanelMessage {
  id: string;
  role: 'user' | 'assistant';
  content: string;
  toolCalls: PanelCall[];
  attachments: { name: string }[];
  /** Shown in place of the content. */
  error?: string;
  /** Unknown for a message of a reopened conversation. */
  timestamp?: number | undefined;
}

export const isOpen = signal(false);
export const isExpanded = signal(false);
export const showsHistory = signal(false);
export const sessionId = signal<string | null>(null);
export const messages = signal<PanelMessage[]>([]);
export const usage = signal(NO_USAGE);
export const daily = signal<{ used: number; limit: number }>();
/** Names what is being written to the assistant. */
export const DRAFT_NAME = 'assistant';
export const attachments = signal<File[]>([]);
keptOnPage.add(() => attachments.peek().length > 0);
export const waitingFor = signal<'answer' | 'session'>();
/** Asked while the conversation is still being read, and sent as soon as it has been. */
export const earlyQuestion = signal<PanelMessage>();

export const isWaiting = ({ status }: PanelCall) => status === 'pending';

export const pendingActions = computed(() => messages.value.flatMap(({ toolCalls }) => toolCalls).filter(isWaiting));

let conversationCount = 0;

export const SESSION_KEY = 'vexla-ai-session';

/** Other features of this tab post into the stored session. */
export function setSession(id: string | null): void {
  sessionId.value = id;
  writeForTab(SESSION_KEY, id);
}

export function resetConversation(id: string | null = null): void {
  conversationCount += 1;
  batch(() => {
    setSession(id);
    messages.value = [];
    usage.value = NO_USAGE;
    waitingFor.value = undefined;
  });
}

/** For a request to ask, on its reply, whether the conversation that it belongs to is still the one shown. */
export function watchConversation(): () => boolean {
  const startedIn = conversationCount;
  return () => conversationCount === startedIn;
}

export function asPanelCall(call: ToolCall): PanelCall {
  return {
    ...call,
    id: call.id || call.toolCallId || randomUuid(),
    name: call.name || call.toolName || '',
    arguments: call.arguments ?? call.data ?? {},
    status: call.status || 'pending',
  };
}

export function newMessage(parts: Partial<PanelMessage>): PanelMessage {
  return { id: randomUuid(), role: 'assistant', content: '', toolCalls: [], attachments: [], ...parts };
}

export function addMessage(parts: Partial<PanelMessage>): void {
  messages.value = [...messages.value, newMessage({ timestamp: Date.now(), ...parts })];
}

export function updateCall(id: string, changes: Partial<PanelCall>): void {
  messages.value = messages.value.map((message) => ({
    ...message,
    toolCalls: message.toolCalls.map((call) => (call.id === id ? { ...call, ...changes } : call)),
  }));
}
