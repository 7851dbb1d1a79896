/*
 * Draws the button that opens the assistant, and calls the slot's loader only when it is pressed.
 */
import { Sparkles } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { onDemand } from '../on-demand.ts';
import { assistantSlot } from '../slots.ts';

async function triggerAiMode(): Promise<void> {
  const load = assistantSlot.peek();
  const assistant = load && (await onDemand(load()));
  assistant?.open();
}

export function AssistantPill() {
  // Reading `value` here subscribes the pill, so it appears or goes as the slot is filled or
  // emptied.
  if (!assistantSlot.value) return null;
  const label = lang('AI mode', 'Hali ya AI');
  return (
    <button type="button" class="topbar-button vexla-pcfoot" aria-label={label} onClick={() => void triggerAiMode()}>
      <Sparkles size={16} aria-hidden="true" />
      <span class="topbar-wide-only">{label}</span>
    </button>
  );
}
