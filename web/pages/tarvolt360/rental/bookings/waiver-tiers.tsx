/*
 * Shows the fixed damage waiver tiers as cards, each with its daily price, its excess and what it
 * covers. For members who may keep rental extras, a button opens the form for a new extra with the
 * tier's values filled in.
 */
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { openForm } from '../../register/openers.ts';
import { mayKeep } from '../../register/records.ts';

/**
 * Each `covers` pair is English first, then Swahili, the order in which `lang` takes them. The
 * names serve as keys and so must differ. An excess of 0 is shown in words, not as an amount.
 */
const CDW_TIERS = [
  {
    name: 'Basic',
    unitAmount: 15_000,
    excess: 1_500_000,
    covers: ['Collision damage to the body.', 'Uharibifu wa bodi kwa ajali.'],
  },
  {
    name: 'Standard',
    unitAmount: 25_000,
    excess: 500_000,
    covers: ['Collision damage and theft.', 'Uharibifu kwa ajali, na wizi.'],
  },
  {
    name: 'Premium',
    unitAmount: 40_000,
    excess: 0,
    covers: ['Collision, theft, tyres and windscreen.', 'Ajali, wizi, matairi na kioo cha mbele.'],
  },
] as const;

/**
 * Only the name and the daily price go into the form: Standard opens it with 'CDW — Standard' and
 * 25,000. The excess and the cover are not passed on, nor is a booking.
 */
export function WaiverTiers() {
  return (
    <Card title={lang('Damage waiver & protection (CDW)', 'Kinga ya uharibifu (CDW)')}>
      <Grid columns={3}>
        {CDW_TIERS.map(({ name, unitAmount, excess, covers: [english, swahili] }) => (
          <Stack key={name} gap="tight" align="start">
            <strong>{name}</strong>
            <Text size="large" strong figure>
              {formatMoney(unitAmount) + lang('/day', '/siku')}
            </Text>
            <span>
              {excess
                ? `${lang('Excess', 'Mteja hulipa hadi')} ${formatMoney(excess)}`
                : lang('No excess', 'Mteja halipi chochote')}
            </span>
            <Text tone="neutral">{lang(english, swahili)}</Text>
            {mayKeep('rental_extra') && (
              <Button size="small" onClick={() => openForm('rentalExtra', { name: `CDW — ${name}`, unitAmount })}>
                {lang('Add to booking', 'Ongeza kwenye ukodishaji')}
              </Button>
            )}
          </Stack>
        ))}
      </Grid>
    </Card>
  );
}
