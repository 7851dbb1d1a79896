/*
 * Shows the payment proofs kept under one id and lets the member add another. ProofList loads them
 * with fetchProofs and hands its own reload to the attach action, which calls it only after the
 * file was stored, so the new proof then appears in the list. ProofLink opens a single file and is
 * used by the pay sheet as well.
 */
import { Paperclip, Upload } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { attachPurchaseInvoiceProof, fetchProofs, openProof, type ProofFile } from './proof-files.ts';

/**
 * The general word stands in for an empty name as well as a missing one, so the button always has
 * text.
 */
export function ProofLink({ file }: { file: ProofFile }) {
  return (
    <Button variant="link" icon={Paperclip} onClick={() => openProof(file)}>
      {file.fileName || lang('proof', 'uthibitisho')}
    </Button>
  );
}

export function ProofList({ proofId }: { proofId: string }) {
  // The id is the dependency, so a different proofId loads its own list.
  const proofs = useResource(() => fetchProofs(proofId), [proofId]);
  const none = lang(
    'No payment proof yet. Recurring deductions do not need one. Attach it when you have it.',
    'Bado hakuna uthibitisho wa malipo. Makato ya kujirudia hayauhitaji. Uambatishe ukiupata.',
  );
  return (
    <Stack gap="small" align="start">
      <Button size="small" icon={Upload} onClick={() => attachPurchaseInvoiceProof(proofId, () => proofs.reload())}>
        {lang('Attach payment proof', 'Ambatisha uthibitisho wa malipo')}
      </Button>
      <Loaded
        resource={proofs}
        loading={<Text tone="neutral">{lang('Loading proof…', 'Inapakia uthibitisho…')}</Text>}
        failed={lang('Could not load proof.', 'Imeshindwa kupakia uthibitisho.')}
      >
        {(files) =>
          files.length === 0 ? (
            <Text size="small" tone="neutral">
              {none}
            </Text>
          ) : (
            files.map((file) => <ProofLink key={file.url} file={file} />)
          )
        }
      </Loaded>
    </Stack>
  );
}
