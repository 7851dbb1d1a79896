import { useState } from 'preact/hooks';
import { Chip } from './chip.tsx';
import { FieldFrame } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { useControl, type FieldProps } from './use-control.ts';

/** Free texts as chips. A comma, Enter or leaving the box adds what was typed. */
export function TagsField(props: FieldProps & Binding<string[]> & { placeholder?: string }) {
  const control = useControl(props);
  const [typed, setTyped] = useState('');
  const tags = control.value;

  function add(text: string) {
    const additions = text.split(',').flatMap((tag) => tag.trim() || []);
    if (additions.length > 0) control.set([...new Set([...tags, ...additions])]);
    setTyped('');
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === ',' || (event.key === 'Enter' && typed)) {
      event.preventDefault();
      add(typed);
    }
    if (event.key === 'Backspace' && !typed) control.set(tags.slice(0, -1));
  }

  return (
    <FieldFrame of={props} control={control}>
      <div class="input-box has-chips">
        {tags.map((tag) => (
          <Chip
            key={tag}
            label={tag}
            disabled={props.disabled}
            onRemove={() => control.set(tags.filter((other) => other !== tag))}
          />
        ))}
        <input
          {...control.attributes}
          autocomplete="off"
          placeholder={tags.length > 0 ? undefined : props.placeholder}
          value={typed}
          onInput={(event) => setTyped(event.currentTarget.value)}
          onKeyDown={onKeyDown}
          onBlur={() => add(typed)}
        />
      </div>
    </FieldFrame>
  );
}
