/*
 * Shows the public page of an event entry card, opened from a link that carries the card's code in
 * its path. The code is read once at load and serves both the card request and the address of the
 * PDF. The page's own wording is Swahili only, so the language is set before anything is shown.
 */
import { CARD_LINK_PATH } from '#contract/solvane/card-number.ts';
import { addressOf } from '#core/requests/call.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { CardFace, cardTypeLook } from '#features/event-cards/card-face.tsx';
import { LinkedPage, showInSwahili, SwahiliPage } from '#features/event-claims/swahili-page.tsx';
import { startPublicPage } from '#shell/start-public-page.tsx';
import { LinkButton } from '#ui/actions/button.tsx';

/**
 * Dropping the first match entry, which is the whole matched text, leaves the captured groups:
 * "AB" and "12" become "AB-12". A path that does not match makes no request, and LinkedPage is
 * given undefined.
 */
const code = CARD_LINK_PATH.exec(location.pathname)?.slice(1).join('-') ?? '';
const linkedCard = code
  ? createModuleData().resource('GET /solvane/public/cards/:code', { params: { code } })
  : undefined;

function CardPage() {
  return (
    <LinkedPage resource={linkedCard}>
      {({ card }) => (
        <SwahiliPage title={card.eventTitle ?? ''} sub="Kadi ya kuingia. Ionyeshe mlangoni.">
          <CardFace
            card={card}
            facts={[
              { label: 'Aina', value: cardTypeLook(card).label },
              card.arrival
                ? { label: 'Kuwasili', value: card.arrival }
                : { label: 'Tarehe', value: formatCalendarDate(card.eventDate) },
              { label: 'Ukumbi', value: card.venue },
            ]}
          />
          <LinkButton href={addressOf('GET /solvane/public/cards/:code/pdf', { params: { code } })} fullWidth>
            Pakua PDF
          </LinkButton>
        </SwahiliPage>
      )}
    </LinkedPage>
  );
}

startPublicPage(CardPage, { beforeShowing: showInSwahili });
