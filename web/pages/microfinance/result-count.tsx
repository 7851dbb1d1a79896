/*
 * Renders a small count of the rows in a list, and nothing at all in the phone layout. Equal
 * numbers, zero of zero included, take the wording with the noun, which in Swahili stands before
 * the number.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';

interface ResultCountProps {
  shown: number;
  total: number;
  /** One in English, several in Swahili. */
  noun: [string, string];
}

/** "12 loans" while every row matches, else "3 of 12". */
export function ResultCount({ shown, total, noun: [one, several] }: ResultCountProps) {
  if (isPhoneLayout.value) return null;
  return (
    <Text tone="neutral" size="small" figure>
      {shown === total
        ? lang(counted(total, one), `${several} ${total}`)
        : lang(`${shown} of ${total}`, `${shown} kati ya ${total}`)}
    </Text>
  );
}
