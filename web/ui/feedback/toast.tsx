import { signal } from '@preact/signals';
import { CircleAlert, CircleCheck, Info, TriangleAlert } from 'lucide-preact';
import { render } from 'preact';
import './toast.css';

const KINDS = {
  success: { icon: CircleCheck, tone: 'success', duration: 3000 },
  info: { icon: Info, tone: 'info', duration: 3000 },
  warning: { icon: TriangleAlert, tone: 'warning', duration: 6000 },
  error: { icon: CircleAlert, tone: 'danger', duration: 6000 },
} as const;

export type ToastKind = keyof typeof KINDS;

/** A message longer than this takes more reading. */
const SHORT_MESSAGE = 80;
const LONG_MESSAGE_MS = 7000;
/** For a warning about what was just saved. */
export const WARNING_MS = 12_000;

interface ToastOptions {
  /** Milliseconds on screen: 3,000 unless said, 6,000 for a warning or an error, 7,000 for a long message. */
  duration?: number;
  /** A button beside the message, such as "Undo". */
  action?: { label: string; run: () => unknown };
}

const shown = signal<({ message: string; kind: ToastKind } & ToastOptions) | null>(null);
let hideTimer: ReturnType<typeof setTimeout> | undefined;
let host: HTMLElement | undefined;

function Toast() {
  if (!shown.value) return null;
  const { message, kind, action } = shown.value;
  const { icon: Icon, tone } = KINDS[kind];

  function runAction() {
    shown.value = null;
    action?.run();
  }

  return (
    <div key={message} class="toast" data-tone={tone} role={kind === 'error' ? 'alert' : 'status'}>
      <Icon size={18} aria-hidden="true" />
      <span class="toast-message">{message}</span>
      {action && (
        <button type="button" class="toast-action" onClick={runAction}>
          {action.label}
        </button>
      )}
    </div>
  );
}

function mountHost(): HTMLElement {
  const element = document.createElement('div');
  element.className = 'toast-host';
  element.setAttribute('aria-live', 'polite');
  element.toggleAttribute('data-above-overlays');
  render(<Toast />, document.body.appendChild(element));
  return element;
}

let addition = '';
let additionKind: ToastKind | undefined;
const ADDITION_WAITS_MS = 400;
/** What was said with a warning, which stays in front of whatever is said meanwhile: also of another record. */
let warned = { text: '', until: 0 };

/** Adds a sentence to the toast that is about to tell of a save, and its kind. Without one it stands alone. */
export function addToToast(sentence: string, kind?: ToastKind): void {
  addition = [addition, sentence].filter(Boolean).join(' ');
  if (sentence) additionKind ??= kind;
  setTimeout(() => addition && toast(''), ADDITION_WAITS_MS);
}

const joined = (first: string, second: string) =>
  first && second ? `${first.replace(/[^.!?…]$/u, '$&.')} ${second}` : first || second;

/** A short message that needs no answer. A new one replaces the one shown. */
export function toast(text: string, wanted: ToastKind = 'success', options: ToastOptions = {}) {
  const earlier = Date.now() < warned.until ? warned.text : '';
  const own = joined(text, addition);
  const message = joined(earlier, own);
  const addedKind = earlier ? 'warning' : additionKind;
  const kind = wanted === 'error' ? wanted : (addedKind ?? wanted);
  if (additionKind === 'warning') warned = { text: own, until: Date.now() + WARNING_MS };
  addition = '';
  additionKind = undefined;
  host ??= mountHost();
  shown.value = { message, kind, ...options };
  clearTimeout(hideTimer);
  const usual = message.length > SHORT_MESSAGE ? LONG_MESSAGE_MS : KINDS[kind].duration;
  hideTimer = setTimeout(() => (shown.value = null), Math.max(warned.until - Date.now(), options.duration ?? usual));
}
