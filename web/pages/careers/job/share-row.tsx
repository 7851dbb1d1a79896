/*
 * Offers three ways to share a job: copying its link, or opening LinkedIn or X in a small window
 * with the link filled in. All three use one address built from the careers site and the slug, not
 * the address in the browser bar.
 */
import { Check, Link } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { lang } from '#core/language.ts';
import { withQuery } from '#core/requests/request.ts';
import { careersSite } from '#features/job-posting/careers-site.ts';
import { Button } from '#ui/actions/button.tsx';

const COPIED_SHOWN_MS = 1800;

function openShareWindow(address: string, query: Record<string, string>) {
  // `noopener` leaves the opened page without a handle on this one.
  window.open(withQuery(address, query), '_blank', 'noopener,width=620,height=560');
}

export function ShareRow({ job }: { job: PublicJob }) {
  const [isCopied, setCopied] = useState(false);
  // Encoding keeps the slug within one path segment; `getSlug` decodes it again for `/jobs/…`
  // addresses.
  const url = `${careersSite()}/jobs/${encodeURIComponent(job.publicSlug ?? '')}`;
  // A missing title or company is dropped together with the " at ".
  const text = [job.title, job.tenantName].filter(Boolean).join(' at ');

  async function copy() {
    try {
      await navigator.clipboard.writeText(url);
      setCopied(true);
      setTimeout(() => setCopied(false), COPIED_SHOWN_MS);
    } catch {
      // Reached when the clipboard is missing or refuses the write. The reader then gets the link
      // in a prompt to copy by hand, and that module is loaded only in this case.
      const { vxPrompt } = await import('#ui/overlay/questions.tsx');
      await vxPrompt(lang('Copy link:', 'Nakili kiungo:'), url);
    }
  }

  return (
    <div class="share-row">
      <span class="muted">{lang('Share', 'Sambaza')}</span>
      <Button size="small" class={isCopied ? 'copied' : undefined} icon={isCopied ? Check : Link} onClick={copy}>
        {isCopied ? lang('Copied', 'Kimenakiliwa') : lang('Copy link', 'Nakili kiungo')}
      </Button>
      <Button size="small" onClick={() => openShareWindow('https://www.linkedin.com/sharing/share-offsite/', { url })}>
        LinkedIn
      </Button>
      <Button size="small" onClick={() => openShareWindow('https://x.com/intent/tweet', { text, url })}>
        {lang('Post', 'Chapisha')}
      </Button>
    </div>
  );
}
