/*
 * Warns how far a text runs past X's 280 characters.
 */
import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';

const X_CHARACTERS = 280;

/** Nothing while the text fits. */
export function OverXLimit({ text }: { text: string }) {
  // At exactly 280 this is 0 and nothing shows; a text of 285 is 5 over.
  const over = text.length - X_CHARACTERS;
  if (over <= 0) return null;
  return (
    <Text tone="warning">
      {lang(
        `⚠ X/Twitter limit is 280 characters (${over} over)`,
        `⚠ Kikomo cha X/Twitter ni herufi 280 (zimezidi ${over})`,
      )}
    </Text>
  );
}
