import { History as HistoryIcon, Maximize2, Minimize2, Sparkles, SquarePen, Trash2, X } from 'lucide-preact';
import { useLayoutEffect } from 'preact/hooks';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { pushOverlay } from '#ui/overlay/overlay-stack.ts';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { fetchDailyUsage } from './agent-service.ts';
import { Conversation } from './conversation.tsx';
import { History, removeSession } from './history.tsx';
import { activeModule, pageBridge } from './host-page.ts';
import {
  daily,
  isExpanded,
  isOpen,
  pendingActions,
  resetConversation,
  sessionId,
  showsHistory,
} from './panel-state.ts';
import { takeUpSession } from './stored-session.ts';
import './panel.css';

const UNLIMITED_FROM = 99_999;
const FEW_LEFT = 3;

/** Where the sidebar is hidden, the panel takes the room that it left. */
export function openPanel(): void {
  if (isOpen.value) return;
  isOpen.value = true;
  isExpanded.value = !isPhoneLayout.value && Boolean(pageBridge.value?.isSidebarHidden());
  void fetchDailyUsage();
  void takeUpSession();
}

export function closePanel(): void {
  isOpen.value = false;
  isExpanded.value = false;
}

function startNewChat(): void {
  showsHistory.value = false;
  resetConversation();
}

async function clearConversation(): Promise<void> {
  const message = lang(
    'Delete this conversation? This cannot be undone.',
    'Futa mazungumzo haya? Hili haliwezi kutenduliwa.',
  );
  if (sessionId.value && (await removeSession(sessionId.value, { message, danger: true }))) showsHistory.value = false;
}

function DailyCounter() {
  if (!daily.value || daily.value.limit >= UNLIMITED_FROM) return null;
  const { used, limit } = daily.value;
  const remaining = Math.max(0, limit - used);
  return (
    <span id="aiDailyCounter">
      <Badge
        tone={remaining <= FEW_LEFT ? 'danger' : 'neutral'}
        title={lang(`${counted(remaining, 'message')} remaining today`, `Jumbe ${remaining} zimebaki leo`)}
      >
        {remaining}/{limit}
      </Badge>
    </span>
  );
}

function Header() {
  return (
    <div class="ai-mode-bar">
      <div class="ai-mode-heading">
        <h2>Vexla AI</h2>
        <small>{pageBridge.value?.moduleLabel(activeModule())}</small>
      </div>
      <DailyCounter />
      <IconButton
        size="small"
        icon={HistoryIcon}
        label={lang('History', 'Historia')}
        onClick={() => (showsHistory.value = !showsHistory.value)}
      />
      <IconButton size="small" icon={SquarePen} label={lang('New chat', 'Mazungumzo mapya')} onClick={startNewChat} />
      <IconButton
        size="small"
        icon={Trash2}
        label={lang('Delete this chat', 'Futa mazungumzo haya')}
        disabled={!sessionId.value}
        onClick={clearConversation}
      />
      {!isPhoneLayout.value && (
        <IconButton
          size="small"
          icon={isExpanded.value ? Minimize2 : Maximize2}
          label={isExpanded.value ? lang('Collapse', 'Punguza') : lang('Expand', 'Panua')}
          onClick={() => (isExpanded.value = !isExpanded.value)}
        />
      )}
      <IconButton size="small" icon={X} label={WORDS.close()} onClick={closePanel} />
    </div>
  );
}

/** Beside the page on a wide screen. On a phone it covers the page, and the back button closes it. */
function Panel({ element }: { element: HTMLElement }) {
  const isPhone = isPhoneLayout.value;
  useLayoutEffect(
    () => (isPhone ? pushOverlay({ element, kind: 'dialog', dismiss: closePanel }) : undefined),
    [element, isPhone],
  );
  return (
    <section
      class="ai-mode-panel"
      role="dialog"
      aria-label="Vexla AI"
      onKeyDown={({ key }) => key === 'Escape' && !isPhone && closePanel()}
    >
      <Header />
      {showsHistory.value ? <History /> : <Conversation />}
    </section>
  );
}

/** The launcher counts the actions that wait for a decision. */
export function Assistant({ element }: { element: HTMLElement }) {
  if (isOpen.value) return <Panel element={element} />;
  const waiting = pendingActions.value.length;
  return (
    <button type="button" class="ai-mode-fab" aria-label={lang('Open Vexla AI', 'Fungua Vexla AI')} onClick={openPanel}>
      <Sparkles size={20} aria-hidden="true" />
      {waiting > 0 && <span>{waiting}</span>}
    </button>
  );
}
