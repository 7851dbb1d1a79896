import { lang } from '#core/language.ts';
import { isSentBefore } from '#core/saves/save.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';

/** A name alone does not tell who somebody is, so a known one is asked about: name, then phone and the like. */
export async function askSamePerson(...known: (string | null | undefined)[]): Promise<boolean> {
  if (isSentBefore()) return true;
  const person = known.filter(Boolean).join(', ');
  return vxConfirm(
    lang(`${person} is already known. The same person?`, `${person} tayari anajulikana. Ni mtu yuleyule?`),
    { okText: lang('Yes, the same', 'Ndiyo, ni yeye'), cancelText: lang('No, another', 'Hapana, ni mwingine') },
  );
}
