/*
 * Shows a notice about what is kept on the device until the reader presses one of its two buttons.
 * The answer is stored, so the notice stays away on later visits.
 */
import { useState } from 'preact/hooks';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { Button } from '#ui/actions/button.tsx';

const CONSENT_KEY = 'vexla-cookie-consent';

/** It only informs: the site tracks nobody, whichever button is pressed. */
export function ConsentBanner() {
  // Passed as a function so that storage is read when the banner first mounts, not on every
  // render.
  const [choice, setChoice] = useState(() => readStored(CONSENT_KEY));
  // Only these two values count as an answer; nothing stored, or anything else, shows the banner.
  if (choice === 'accepted' || choice === 'declined') return null;

  function choose(next: 'accepted' | 'declined') {
    // The stored value serves the next visit, while the state below hides the banner now.
    writeStored(CONSENT_KEY, next);
    setChoice(next);
  }

  return (
    <div class="consent-banner" role="dialog" aria-label={lang('Cookie consent', 'Ridhaa ya vidakuzi')}>
      <p>
        {lang(
          'We keep only your language and theme on this device, in line with the Personal Data Protection Act, 2022. ',
          'Tunahifadhi lugha na mandhari yako tu kwenye kifaa hiki, kwa mujibu wa Sheria ya Ulinzi wa Taarifa Binafsi, 2022. ',
        )}
        <a href={deployment.privacyNoticeUrl} target="_blank" rel="noopener">
          {lang('Privacy notice', 'Taarifa ya faragha')}
        </a>
      </p>
      <Button onClick={() => choose('declined')}>{lang('Decline', 'Kataa')}</Button>
      <Button variant="primary" onClick={() => choose('accepted')}>
        {lang('Accept', 'Kubali')}
      </Button>
    </div>
  );
}
