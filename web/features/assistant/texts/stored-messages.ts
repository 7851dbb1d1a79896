import type { AgentMessage } from '#contract/ai/agent-session.ts';
import { asPanelCall, newMessage, type PanelCall, type PanelMessage } from '../panel-state.ts';
import { unwrapStoredUserContent, visibleAssistantContent } from './clean-text.ts';

const READING_WORDS = 'list|search|get|fetch|view|preview|summary|check|report|read|lookup|find';
const READ_ONLY_NAME = new RegExp(
  String.raw`^frontend\.|\.(${READING_WORDS}|count|status|balance|catalog|suggest)|^(${READING_WORDS})$`,
  'i',
);

function shouldHideHistoryTool({ status, requiresConfirmation, name }: PanelCall): boolean {
  return status === 'executed' && (requiresConfirmation === false || READ_ONLY_NAME.test(name));
}

function forDisplay({ role, content, toolCalls, attachments }: AgentMessage): PanelMessage {
  const names = (attachments ?? []).map(({ filename = '' }) => ({ name: filename }));
  if (role === 'user') return newMessage({ role, content: unwrapStoredUserContent(content ?? ''), attachments: names });
  return newMessage({
    content: visibleAssistantContent(content ?? ''),
    toolCalls: (toolCalls ?? [])
      .filter(Boolean)
      .map(asPanelCall)
      .filter((call) => !shouldHideHistoryTool(call)),
  });
}

export function messagesForDisplay(stored: AgentMessage[]): PanelMessage[] {
  return stored
    .filter(({ role }) => role === 'user' || role === 'assistant')
    .map(forDisplay)
    .filter(({ content, toolCalls, attachments }) => content || toolCalls.length > 0 || attachments.length > 0);
}
