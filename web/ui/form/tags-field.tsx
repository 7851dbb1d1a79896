/*
 * Edits a list of texts as chips, with a box at the end for the next one. What is typed stays in
 * local state, out of the bound value, until `commit` hands it to `add` and empties the box. Keys,
 * pasting and leaving the box all go through `commit`, while removing a chip sets the shorter list
 * directly.
 */
import { useState } from 'preact/hooks';
import { Chip } from './chip.tsx';
import { FieldFrame } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { useControl, type FieldProps } from './use-control.ts';

interface TagsProps extends FieldProps {
  placeholder?: string;
  inputMode?: 'email';
  inputClass?: string;
  /** Divides a pasted list. A comma or a semicolon that it matches also ends a tag as it is typed. */
  separator?: RegExp;
  /** In place of adding the texts between commas. */
  add?: (tags: string[], typed: string) => string[];
  chipClass?: (tag: string) => string;
}

/**
 * Trims each piece, drops empty ones and keeps the first of any duplicates: ['a'] with 'b, a,,c'
 * gives ['a', 'b', 'c']. It divides at commas whatever `separator` is, so a separator for other
 * characters needs an `add` that knows them too.
 */
function addTexts(tags: string[], typed: string): string[] {
  return [...new Set([...tags, ...typed.split(',').flatMap((tag) => tag.trim() || [])])];
}

/** Free texts as chips. Enter, Tab, a separator or leaving the box adds what was typed. */
export function TagsField(props: TagsProps & Binding<string[]>) {
  // Give `separator` no `g` flag: `test` would then remember its position from one call to the
  // next.
  const { separator = /,/, add = addTexts, disabled } = props;
  const control = useControl(props);
  const [typed, setTyped] = useState('');
  const tags = control.value;

  // Blank text adds nothing but is still cleared. So leaving the box just after Enter, when it is
  // already empty, changes no tags.
  function commit(text: string) {
    if (text.trim()) control.set(add(tags, text));
    setTyped('');
  }

  function onKeyDown(event: KeyboardEvent) {
    const { key } = event;
    // Only in an empty box, since otherwise Backspace has to delete a typed character.
    if (key === 'Backspace' && !typed) control.set(tags.slice(0, -1));
    // Tab counts only when something is typed, so in an empty box it still moves the focus on.
    // Enter always counts, which keeps it from submitting the form around the field.
    const endsTag = key === 'Enter' || (key === 'Tab' && typed) || ([',', ';'].includes(key) && separator.test(key));
    if (!endsTag) return;
    event.preventDefault();
    commit(typed);
  }

  function onPaste(event: ClipboardEvent) {
    const pasted = event.clipboardData?.getData('text') ?? '';
    // A single text is pasted by the browser as usual and can still be edited before it becomes a
    // tag.
    if (!separator.test(pasted)) return;
    event.preventDefault();
    // What was typed joins the first pasted piece: 'bo' and then 'x,bag' gives 'box' and 'bag'.
    commit(typed + pasted);
  }

  return (
    <FieldFrame of={props} control={control}>
      <div class="input-box has-chips" onClick={(event) => event.currentTarget.querySelector('input')?.focus()}>
        {tags.map((tag) => (
          <Chip
            key={tag}
            label={tag}
            class={props.chipClass?.(tag)}
            disabled={disabled}
            onRemove={() => control.set(tags.filter((other) => other !== tag))}
          />
        ))}
        <input
          {...control.attributes}
          class={props.inputClass}
          inputMode={props.inputMode}
          autocomplete="off"
          autocapitalize={props.inputMode && 'none'}
          placeholder={tags.length > 0 ? undefined : props.placeholder}
          value={typed}
          onInput={(event) => setTyped(event.currentTarget.value)}
          onKeyDown={onKeyDown}
          onPaste={onPaste}
          onBlur={(event) => commit(event.currentTarget.value)}
        />
      </div>
    </FieldFrame>
  );
}
