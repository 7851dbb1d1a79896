/*
 * Hides most of an e-mail address or phone number, leaving enough to recognise it.
 */
import { lang } from '#core/language.ts';

/** ju***@example.com, or +255****678. */
export function maskedDestination(identifier: string): string {
  const at = identifier.indexOf('@');
  if (at > 0) return `${identifier.slice(0, Math.min(2, at))}***${identifier.slice(at)}`;
  const digits = identifier.replaceAll(/\D/g, '');
  if (digits.length < 9) return lang('your phone/email', 'simu au barua pepe yako');
  // The match runs from first to last digit, so spaces between them go too.
  return identifier.replace(/\d.*\d/, `${digits.slice(0, 3)}****${digits.slice(-3)}`);
}
