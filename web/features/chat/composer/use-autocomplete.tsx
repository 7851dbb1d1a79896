/*
 * Runs the list of completions for a textarea that the caller owns. The caller calls `follow`
 * after each input, passes key presses to `handleKey` and draws `list`. All three rest on one
 * signal, `offer`, which is undefined while the list is closed. A row chosen by key or click ends
 * in `accept`, which has the caller's `replace` change the text.
 */
import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { OptionList, stepRow } from '#ui/form/options/option-list.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { useUniqueId } from '#ui/use-unique-id.ts';
import { addTag, randomTagColour } from '../finding/tags.ts';
import { MemberAvatar } from '../people/member-avatar.tsx';
import { type Completion, completionsFor, typedReference } from './completions.ts';

interface Offer {
  /**
   * As it stood when the rows were found; `accept` compares it with the text again.
   */
  reference: string;
  rows: Completion[];
  active: number;
}

/**
 * A person gets an avatar and a tag its colour; rows with neither, such as channels and tasks, get
 * no mark.
 */
function RowMark({ memberId, swatch }: Completion) {
  if (memberId) return <MemberAvatar id={memberId} size="small" />;
  return swatch ? <span class="chat-swatch" style={{ background: swatch }} /> : null;
}

/** Offers teammates after "@", channels and tags after "#", and tasks after "!". */
export function useAutocomplete(
  input: { readonly current: HTMLTextAreaElement | null },
  replace: (from: number, to: number, text: string) => void,
) {
  const offer = useSignal<Offer>();
  const listId = useUniqueId();
  const close = () => (offer.value = undefined);

  function follow() {
    const reference = typedReference(input.current?.value.slice(0, input.current.selectionStart) ?? '');
    const rows = completionsFor(reference);
    // Each input starts again at the first row, since the rows may have changed.
    offer.value = rows.length > 0 ? { reference, rows, active: 0 } : undefined;
  }

  function accept(row: Completion | undefined) {
    // Has to be read before `close`, which clears the offer.
    const { reference = '' } = offer.value ?? {};
    const { value = '', selectionStart: caret = 0 } = input.current ?? {};
    close();
    // The caret may have been moved since the list opened.
    if (!row || !value.slice(0, caret).endsWith(reference)) return;
    replace(caret - reference.length, caret, `${row.value} `);
    // Reached only once the text was replaced, so a choice that came too late makes no tag.
    if (row.newTag) addTag(row.newTag, randomTagColour());
  }

  function handleKey(event: KeyboardEvent) {
    // While the list is closed, every key keeps its usual effect.
    if (!offer.value) return;
    const { rows, active } = offer.value;
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      offer.value = { ...offer.value, active: stepRow(rows, active, event.key === 'ArrowDown' ? 1 : -1) };
    } else if (event.key === 'Enter' || event.key === 'Tab') accept(rows[active]);
    else return;
    // Only keys that the list has used get here. Without this, Tab would also leave the textarea
    // and Enter would also break the line.
    event.preventDefault();
  }

  const list = offer.value && (
    <Popover anchor={input} onClose={close} class="chat-completions">
      <OptionList
        id={listId}
        label={lang('Suggestions', 'Mapendekezo')}
        rows={offer.value.rows}
        active={offer.value.active}
        rowAction={RowMark}
        onChoose={accept}
      />
      <p class="chat-hint">
        {lang('↑↓ to navigate · ↵ to select · esc to dismiss', '↑↓ kusogea · ↵ kuchagua · esc kufunga')}
      </p>
    </Popover>
  );

  return { list, follow, handleKey };
}
