/*
 * Shows a list of names as removable chips under a box that adds one. The list belongs to the
 * parent: adding or removing passes a whole new array to onChange, and the chips change once the
 * parent hands the new names back. The only state kept here is the text being typed.
 */
import { useSignal } from '@preact/signals';
import { isSameName } from '#contract/name-key.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { usePageGuard } from '#ui/overlay/page-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';

interface NameListProps {
  label: string;
  names: readonly string[];
  onChange: (names: string[]) => unknown;
  /** Said of a name that is there already, in any case. */
  taken: string;
  empty?: string;
  /** How a typed name is stored. */
  tidy?: (typed: string) => string;
  id?: string;
}

/** Names as chips, and a box that adds one. */
export function NameList({ label, names, onChange, taken, empty, tidy = (text) => text.trim(), id }: NameListProps) {
  const typed = useSignal('');
  // Text typed but not yet added counts as unfinished. peek reads it without subscribing to the
  // signal.
  usePageGuard(() => typed.peek() !== '');
  function add() {
    const name = tidy(typed.value);
    // The tidied name is compared, not the raw text. A duplicate returns before the box is
    // cleared, so the person can correct it.
    if (names.some((other) => isSameName(other, name))) return toast(taken, 'error');
    // A blank adds nothing, though the box is still cleared.
    if (name) onChange([...names, name]);
    typed.value = '';
  }
  function addOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter') return;
    // Inside a surrounding form, Enter would otherwise submit that form as well.
    event.preventDefault();
    add();
  }
  return (
    <Stack gap="small">
      <Row align="end" wrap={false}>
        <TextField id={id} label={label} field={typed} onKeyDown={addOnEnter} />
        <Button aria-label={`${WORDS.add()}: ${label}`} onClick={add}>
          {WORDS.add()}
        </Button>
      </Row>
      <Row>
        {names.map((name, place) => (
          <Badge key={name} onRemove={() => onChange(names.toSpliced(place, 1))}>
            {name}
          </Badge>
        ))}
        {names.length === 0 && <Text tone="neutral">{empty}</Text>}
      </Row>
    </Stack>
  );
}
