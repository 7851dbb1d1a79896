/*
 * Turns the error code of an item that was not built into words for the user. Codes are looked for
 * anywhere inside the error text, and an unknown one gets a general refusal.
 */
import { lang } from '#core/language.ts';

/** Why the service did not build an item. The first rule that fits decides. */
export function whyNotBuilt(error: string): string {
  const needsAddress = lang('needs your website address', 'inahitaji anwani ya tovuti yako');
  // Order matters: 'needs_source' is also contained in 'needs_source:pixel' and
  // 'needs_source:url', so the general code must stay below them or their own reasons would never
  // show.
  const reasons: [code: string, reason: string][] = [
    [
      'follow_tag:missing',
      lang(
        "not built: this platform's tag is not on your site",
        'haijaundwa: tagi ya jukwaa hili haipo kwenye tovuti yako',
      ),
    ],
    [
      'follow_tag:other_account',
      lang(
        'not built: the tag on your site belongs to another ad account',
        'haijaundwa: tagi ya tovuti yako ni ya akaunti nyingine',
      ),
    ],
    ['follow_tag:no_url', needsAddress],
    ['needs_source:pixel', lang('needs a pixel on the website first', 'inahitaji pikseli kwenye tovuti kwanza')],
    ['needs_source:url', needsAddress],
    ['needs_source', lang('needs a Page or source first', 'inahitaji ukurasa au chanzo kwanza')],
    ['account_missing', lang('no ad account for it', 'haina akaunti ya matangazo')],
  ];
  return (
    reasons.find(([code]) => error.includes(code))?.[1] ?? lang('the platform did not accept it', 'jukwaa halikukubali')
  );
}
