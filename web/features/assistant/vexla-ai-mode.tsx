import { effect } from '@preact/signals';
import { render } from 'preact';
import { language } from '#core/language.ts';
import { activeModule, canAccessAiMode } from './host-page.ts';
import { attachments, daily, isExpanded, isOpen, messages, pendingActions, sessionId, usage } from './panel-state.ts';
import { Assistant, closePanel, openPanel } from './panel.tsx';
import { sendText } from './turn.ts';

const element = document.createElement('div');

/** Puts the launcher on the page, or takes it off. Answers whether the member may use the assistant. */
function refreshAccess(): boolean {
  const isAllowed = canAccessAiMode();
  if (!isAllowed) closePanel();
  if (!element.isConnected) document.body.append(element);
  render(isAllowed && <Assistant element={element} />, element);
  return isAllowed;
}

function open(): void {
  if (refreshAccess()) openPanel();
}

function getState() {
  return structuredClone({
    open: isOpen.value,
    expanded: isExpanded.value,
    activeModule: activeModule(),
    locale: language.value,
    sessionId: sessionId.value,
    messages: messages.value,
    pendingActions: pendingActions.value,
    usage: usage.value,
    attachments: attachments.value.map(({ name, type, size }) => ({ name, type, size })),
    dailyUsed: daily.value?.used,
    dailyLimit: daily.value?.limit,
  });
}

export const VexlaAiMode = {
  open,
  close: closePanel,
  toggle: () => (isOpen.value ? closePanel() : open()),
  async sendMessage(text: string): Promise<void> {
    if (element.isConnected && canAccessAiMode()) await sendText(text);
  },
  getState,
  refreshAccess,
};

effect(() => {
  document.body.classList.toggle('ai-mode-open', isOpen.value);
  document.body.classList.toggle('ai-mode-expanded', isExpanded.value);
});

Object.assign(globalThis, { VexlaAiMode });
