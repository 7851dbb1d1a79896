/*
 * Draws a static public page for law firms: a site frame with a title and description around a
 * grid of four cards. It takes no props, loads nothing and keeps no state, so changing the page
 * means changing the texts, icons or cards here.
 */
import { Globe, Landmark, Mic, Scale } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { SiteFrame } from '#shell/public/site-frame.tsx';
import { Card } from '#ui/display/card.tsx';
import { Grid } from '#ui/screen/layout.tsx';

/**
 * The texts are built inside the component because lang gives its result when called. Moved to
 * constants outside, they would be settled once, at import. Each call takes the English text first
 * and the Swahili second.
 */
export function LandingPage() {
  return (
    <SiteFrame
      title={lang('Run your law firm in one place', 'Endesha kampuni yako ya sheria mahali pamoja')}
      description={lang(
        'From the first conflict check to the last invoice.',
        'Kuanzia ukaguzi wa mgongano wa maslahi hadi ankara ya mwisho.',
      )}
    >
      <Grid>
        <Card icon={Scale} title={lang('Cases and court dates', 'Mashauri na tarehe za mahakama')}>
          {lang(
            'One file for each case, with reminders for the client.',
            'Faili moja kwa kila shauri, na vikumbusho kwa mteja.',
          )}
        </Card>
        <Card icon={Mic} title={lang('Field log and client reports', 'Shughuli na ripoti za wateja')}>
          {lang(
            'Say what you did, and it counts in the client’s report.',
            'Sema ulichofanya, nacho kinaingia kwenye ripoti ya mteja.',
          )}
        </Card>
        <Card icon={Landmark} title={lang('Billing and trust money', 'Ankara na amana')}>
          {lang('Time and expenses become invoices in your books.', 'Muda na gharama huwa ankara kwenye vitabu vyako.')}
        </Card>
        <Card icon={Globe} title={lang('Website and legal shop', 'Tovuti na duka la sheria')}>
          {lang('Publish articles and sell ready documents online.', 'Chapisha makala na uuze nyaraka mtandaoni.')}
        </Card>
      </Grid>
    </SiteFrame>
  );
}
