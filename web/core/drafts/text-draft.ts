import { effect, type Signal, signal } from '@preact/signals';
import { draftKey, openDraft } from './draft-store.ts';

export interface TextDraft {
  text: Signal<string>;
  /** Keeps a message that has left the box until the answered function says that it went, or came back. */
  hold(message: string): () => void;
}

export const joinTexts = (texts: string[]) => texts.filter((text) => text.trim()).join('\n');

function createTextDraft(key: string): TextDraft {
  const store = openDraft<string>(key);
  const text = signal(store.read() ?? '');
  const underway = signal<{ message: string }[]>([]);
  effect(() => store.write(joinTexts([...underway.value.map(({ message }) => message), text.value]) || undefined));
  store.onTaken(() => {
    if (underway.value.length === 0) text.value = store.read() ?? '';
  });

  return {
    text,
    hold(message) {
      const held = { message };
      underway.value = [...underway.value, held];
      return () => (underway.value = underway.value.filter((other) => other !== held));
    },
  };
}

const drafts = new Map<string, TextDraft>();

/** What is being written under this name, such as a conversation's. It outlives the page. */
export function textDraft(name: string): TextDraft {
  const key = draftKey(name);
  const draft = drafts.get(key) ?? createTextDraft(key);
  drafts.set(key, draft);
  return draft;
}
