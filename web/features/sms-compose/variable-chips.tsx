/*
 * Renders a row of small buttons, one per message variable, that write placeholders into a
 * textarea owned by the caller.
 */
import type { RefObject } from 'preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { insertAtCaret } from '#ui/form/insert-at-caret.ts';
import { Row } from '#ui/screen/layout.tsx';

interface VariableChipsProps {
  /**
   * Read on click, not while rendering, because the ref is filled only once the textarea is
   * mounted.
   */
  box: RefObject<HTMLTextAreaElement | null>;
  /**
   * `label` is shown and `key` is inserted: the key `name` becomes `{name}`.
   */
  variables: readonly { key: string; label: string }[];
}

/** Each puts its key, in braces, at the caret of a message box. */
export function VariableChips({ box, variables }: VariableChipsProps) {
  return (
    <Row id="smsVarChips" gap="tight">
      <Text size="small" tone="neutral">
        {lang('Variables:', 'Vigezo:')}
      </Text>
      {variables.map(({ key, label }) => (
        <Button
          key={key}
          variant="ghost"
          size="small"
          title={`{${key}}`}
          onClick={() => insertAtCaret(box.current, `{${key}}`)}
        >
          {label}
        </Button>
      ))}
    </Row>
  );
}
