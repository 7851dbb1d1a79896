import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';

/** "12 loans" while every row matches, else "3 of 12". */
export function ResultCount({ shown, total, noun }: { shown: number; total: number; noun: string }) {
  if (isPhoneLayout.value) return null;
  return (
    <Text tone="neutral" size="small" figure>
      {shown === total ? `${total} ${noun}` : lang(`${shown} of ${total}`, `${shown} kati ya ${total}`)}
    </Text>
  );
}
