import { lang } from '#core/language.ts';
import type { FailureWording } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { PROJECT_WORDS } from './project-terms.ts';

/** Our own words first, then the server's reason. */
export function refusedAs(text: string): FailureWording {
  return { opening: `${text}: `, fallback: lang('try again', 'jaribu tena') };
}

export const editTitle = (name: string) => `${WORDS.edit()} — ${name}`;

/** A blank field is left out of a request. Zero is not blank. */
export function given<Value extends string | number>(value: Value | '' | null): Value | undefined {
  return value === null || (typeof value === 'string' && value.trim() === '') || value === '' ? undefined : value;
}

type Typed = string | number | null;

/** An emptied field is not sent, so the server keeps its value. The toast says so, in place of a plain "Saved.". */
export function savedKeeping<Name extends string>(
  before: Record<NoInfer<Name>, Typed>,
  after: Record<NoInfer<Name>, Typed>,
  labels: Record<Name, string>,
  saved = PROJECT_WORDS.saved(),
): string {
  const kept: string[] = [];
  for (const name in labels) {
    if (given(before[name]) !== undefined && given(after[name]) === undefined) kept.push(labels[name]);
  }
  if (kept.length === 0) return saved;
  const names = kept.join(', ');
  return lang(
    `${saved} These cannot be emptied and kept their values: ${names}.`,
    `${saved} Hizi haziwezi kuachwa wazi, zimebaki zilivyokuwa: ${names}.`,
  );
}

export function FormNote({ children }: { children: string }) {
  return (
    <div style={{ gridColumn: '1 / -1' }}>
      <Text tone="neutral" size="small">
        {children}
      </Text>
    </div>
  );
}
