/*
 * Asks the server whether the platforms' tracking tags are on a website, and words each answer as
 * one line. `checkSiteTags` sends all account ids in one query, joined by commas; `tagLine` then
 * takes one account's state at a time.
 */
import type { TagState } from '#contract/ads-manager/targeting-requests.ts';
import { lang } from '#core/language.ts';
import { adsData } from '../ads-data.ts';

const TAG_NAME: Partial<Record<string, string>> = {
  meta: 'Meta Pixel',
  google: 'Google tag',
  x: 'X Pixel',
  linkedin: 'LinkedIn Insight Tag',
};

export function checkSiteTags(url: string, adAccountIds: readonly string[]) {
  return adsData.rows('GET /ads-manager/site-tags', 'accounts', {
    query: { url, adAccountIds: adAccountIds.join(',') },
  });
}

export function tagLine({ platform, state, lastFired, onSite = [] }: TagState): string {
  // A platform without a name here is shown by its key.
  const tag = TAG_NAME[platform] ?? platform;
  if (state === 'ok') {
    // Keeps the first ten characters, which in an ISO timestamp are the day without the time.
    const seen = lastFired ? ` · ${lang('last seen', 'ilionekana mwisho')} ${lastFired.slice(0, 10)}` : '';
    return lang(`${tag} is on the site`, `${tag} ipo kwenye tovuti`) + seen;
  }
  if (state === 'other_account') {
    return lang(
      `The ${tag} on the site belongs to another ad account: a website audience here would stay empty`,
      `${tag} iliyo kwenye tovuti ni ya akaunti nyingine: hadhira ya tovuti hapa ingebaki tupu`,
    );
  }
  if (state === 'missing') {
    return lang(
      `No ${tag} on the site: visitors cannot be followed on this platform`,
      `Hakuna ${tag} kwenye tovuti: watembeleaji hawawezi kufuatwa kwenye jukwaa hili`,
    );
  }
  // Any other state is unsettled: tags listed in `onSite` mean one was found but not matched to an
  // owner, and an empty list means the page could not be read.
  return onSite.length > 0
    ? lang(
        `A ${tag} is on the site, but whose it is could not be checked`,
        `${tag} ipo kwenye tovuti, lakini haijulikani ni ya nani`,
      )
    : lang(`The site could not be read, so the ${tag} is unchecked`, `Tovuti haikusomeka, hivyo ${tag} haijakaguliwa`);
}
