/*
 * Shows a partner firm its home page: the referrals exchanged with it and the details held about
 * it. Everything comes from the one shown resource, which the portal loads before this view
 * appears. The page only displays; its one action is signing out. Status and country words come
 * from the same lists as the attorneys pages.
 */
import type { PartnerView } from '#contract/attorneys/partner-portal-requests.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { PortalFrame } from '#shell/portal/portal-frame.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { countries, referralStatuses } from '../labels/terms.ts';
import { shown, signOut } from './partner-session.ts';

/**
 * The list may be absent from the view, so undefined is taken off before the type of one referral
 * is picked out.
 */
type Referral = NonNullable<PartnerView['referrals']>[number];

/**
 * An absent partner or list of referrals is replaced by an empty one, so a new partner sees the
 * empty message and facts without values instead of an error. Codes are turned into words on the
 * way: jurisdictions TZ and KE read "Tanzania, Kenya", and a usual fee share of 20 reads "20%".
 */
export function View() {
  // The frame stands outside Loaded and reads the firm's name with a fallback, so that the caption
  // and the way to sign out remain when the data is absent or failed to load.
  return (
    <PortalFrame
      name={shown.data?.partner?.firmName ?? ''}
      caption={lang('Partner portal', 'Portal ya mshirika')}
      onSignOut={signOut}
    >
      <Loaded resource={shown}>
        {({ partner = {}, referrals = [] }) => (
          <Stack>
            <RecordList<Referral>
              heading={lang('Referrals', 'Uelekezaji')}
              source={referrals}
              rowKey={(referral) => referral.referralId}
              search={false}
              empty={lang('No referrals yet', 'Bado hakuna uelekezaji')}
              columns={[
                textColumn(lang('Subject', 'Mada'), (referral) => referral.subject, {
                  strong: true,
                  // The direction in the next column is stored from the firm's side and worded
                  // from the partner's: out becomes "Referred to you". Any other value, a missing
                  // one included, reads "Referred by you", so a further direction would need its
                  // own branch.
                  detail: (referral) => referral.summary,
                }),
                textColumn(lang('Direction', 'Mwelekeo'), ({ direction }) =>
                  direction === 'out'
                    ? lang('Referred to you', 'Imeletwa kwako')
                    : lang('Referred by you', 'Imetoka kwako'),
                ),
                dateColumn(WORDS.date(), (referral) => referral.createdAt),
                dateColumn(lang('Respond by', 'Jibu kabla ya'), (referral) => referral.responseDueAt),
                amountColumn(lang('Agreed fee', 'Ada iliyokubaliwa'), (referral) => referral.feeFixedTzs),
                badgeColumn(WORDS.status(), (referral) => referralStatuses.look(referral.status)),
              ]}
            />
            <Card title={lang('Your details with us', 'Taarifa zako kwetu')}>
              <Facts
                facts={[
                  { label: lang('Contact person', 'Mtu wa kuwasiliana naye'), value: partner.contactName },
                  { label: WORDS.phone(), value: formatPhone(partner.phone) },
                  { label: WORDS.email(), value: partner.email },
                  { label: lang('Practice areas', 'Maeneo ya utaalamu'), value: partner.practiceAreas?.join(', ') },
                  {
                    label: lang('Jurisdictions', 'Nchi'),
                    value: partner.jurisdictions?.map(countries.label).join(', '),
                  },
                  {
                    label: lang('Usual fee share', 'Mgao wa kawaida'),
                    value: partner.feeDefaultPct && `${partner.feeDefaultPct}%`,
                  },
                ]}
              />
            </Card>
          </Stack>
        )}
      </Loaded>
    </PortalFrame>
  );
}
