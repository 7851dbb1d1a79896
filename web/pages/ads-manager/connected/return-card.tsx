/*
 * Draws the card a member sees after signing in at a platform in a browser that can't finish the
 * connection itself. It tells them to go back to the app with the code shown, or to start again if
 * there is none.
 */
import { Check, CircleAlert } from 'lucide-preact';
import { platformLabel, PLATFORMS } from '#contract/ads-manager/account.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import './return-card.css';

/** Both languages stand together, because this browser may never have seen the member's choice. */
export function returnCard({
  platform,
  code,
  appLink,
}: {
  platform: string;
  code: string;
  /**
   * Undefined when the app did not ask to be opened; the card then leaves out the link and asks
   * for the code to be typed.
   */
  appLink: string | undefined;
}) {
  // Without a code there is nothing to type in the app, so success is not claimed, whatever the
  // platform says.
  if (!code) {
    return (
      <main class="return-card">
        <IconBox icon={CircleAlert} tone="danger" />
        <h1>Nothing to finish here</h1>
        <p>Go back to the Vexla app and press Connect again.</p>
        <p lang="sw">Rudi kwenye programu ya Vexla kisha ubonyeze Unganisha tena.</p>
      </main>
    );
  }
  // The platform comes from the address, so a name outside the known list is not shown: 'abc'
  // reads as 'The platform sign-in is done'.
  const name = PLATFORMS.some((key) => key === platform) ? platformLabel(platform) : 'The platform';
  return (
    <main class="return-card">
      <IconBox icon={Check} tone="success" />
      <h1>{name} sign-in is done</h1>
      {appLink ? (
        <>
          <p>
            Going back to the <b>Vexla app</b> to finish. If your browser asks, choose <b>Open</b>.
          </p>
          <a href={appLink}>Open the Vexla app</a>
          <p>If the app does not open, type this code in it:</p>
        </>
      ) : (
        <p>
          Go back to the <b>Vexla app</b> and type this code there to finish:
        </p>
      )}
      <code>{code}</code>
      <small class="muted">It works once, for 15 minutes, and only in the app that started this.</small>
      {appLink ? (
        <p lang="sw">
          Tunarudi kwenye <b>programu ya Vexla</b> kumaliza. Kivinjari kikikuuliza, chagua <b>Open</b>. Programu
          isipofunguka, andika namba hii ndani yake.
        </p>
      ) : (
        <p lang="sw">
          Rudi kwenye <b>programu ya Vexla</b> kisha uandike namba hii ili kumaliza. Unaweza kufunga ukurasa huu
          baadaye.
        </p>
      )}
    </main>
  );
}
