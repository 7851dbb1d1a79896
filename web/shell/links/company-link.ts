import { lang } from '#core/language.ts';
import type { LinkQuestion } from '#core/session/support-hand-over.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';

/** Whoever picks a name to be mistaken for another's may spell it a little differently. */
const plainName = (name: string) =>
  name
    .normalize('NFKD')
    .toLowerCase()
    .replaceAll(/[^\p{L}\p{N}]/gu, '');

/** Asks before a link takes a signed-in member into another company, or makes them somebody else in their own. */
export const mayOpenLink: LinkQuestion = ({ own, linked }) => {
  const stay = lang('Stay', 'Baki hapa');
  if (own.tenantId === linked.tenantId) {
    return vxConfirm(
      lang(
        `You are signed in to ${own.company} as ${own.person}. This link signs in ${linked.person} instead.`,
        `Umeingia kwenye ${own.company} kama ${own.person}. Kiungo hiki kitamwingiza ${linked.person} badala yako.`,
      ),
      {
        title: lang('Sign in as somebody else?', 'Ingia kama mtu mwingine?'),
        okText: lang('Sign in', 'Ingia'),
        cancelText: stay,
      },
    );
  }
  const [english, swahili] =
    plainName(own.company) === plainName(linked.company)
      ? [
          `another company that is also called ${linked.company}`,
          `kampuni nyingine ambayo pia inaitwa ${linked.company}`,
        ]
      : [linked.company, linked.company];
  return vxConfirm(
    lang(
      `You are signed in to ${own.company}. This link opens ${english}, and ends your session here.`,
      `Umeingia kwenye ${own.company}. Kiungo hiki kinafungua ${swahili}, na kitakutoa hapa.`,
    ),
    {
      title: lang('Open another company?', 'Fungua kampuni nyingine?'),
      okText: lang('Open', 'Fungua'),
      cancelText: stay,
    },
  );
};
