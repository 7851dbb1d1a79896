/*
 * Shows the closing message of the wizard once a job is published, with its public link to copy or
 * open. The link is built from the slug, and the controls that need it appear only when there is
 * one.
 */
import { Check, Copy, ExternalLink } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { publicJobLink } from '#features/job-posting/careers-site.ts';
import { Button } from '#ui/actions/button.tsx';
import { copyLink } from '#ui/actions/copy-text.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import { InputBox } from '#ui/form/field-frame.tsx';
import { useDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';

/**
 * Must be drawn inside an open dialog, since Done closes it through useDialog. The title is shown
 * as given; the wizard trims it first.
 */
export function PublishedPanel({ title, slug }: { title: string; slug: string }) {
  const { dismiss } = useDialog();
  // An empty slug gives an empty link. The link box, Copy and View public page are then left out,
  // and the message and Done remain. With a slug, the same link fills the box and serves both
  // buttons, so what is copied is what is shown.
  const link = slug && publicJobLink(slug);
  return (
    <Stack class="wizard-published" align="center">
      <IconBox icon={Check} tone="success" />
      <h3>{lang('Job published!', 'Kazi imechapishwa!')}</h3>
      <p class="muted">
        {lang(
          `“${title}” is now live on your careers board and open for applications.`,
          `“${title}” sasa iko kwenye ubao wako wa matangazo ya kazi na inapokea maombi.`,
        )}
      </p>
      {link && (
        <InputBox>
          <input
            readOnly
            aria-label={lang('Public link', 'Kiungo cha umma')}
            value={link}
            onClick={(event) => event.currentTarget.select()}
          />
        </InputBox>
      )}
      <Row justify="center">
        {link && (
          <>
            <Button icon={Copy} onClick={() => copyLink(link, lang('Link copied', 'Kiungo kimenakiliwa'))}>
              {lang('Copy', 'Nakili')}
            </Button>
            <Button icon={ExternalLink} onClick={() => openExternal(link)}>
              {lang('View public page', 'Tazama ukurasa wa umma')}
            </Button>
          </>
        )}
        <Button variant="primary" onClick={dismiss}>
          {lang('Done', 'Imekamilika')}
        </Button>
      </Row>
    </Stack>
  );
}
