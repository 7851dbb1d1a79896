/*
 * Types the requests behind a firm's website and blog: themes, designs, saved copies, pictures,
 * posts and the rendered pages. Each entry joins the shared `Requests` interface under its method
 * and path, and ties that key to the shapes of its query, body and reply. Many reply fields are
 * optional, so a caller has to handle their absence even when the request succeeds.
 */
import type { AiPostDraft, BlogPost, PostBody } from './blog-post.ts';
import type { PublicSite, SiteCopy, Website } from './site.ts';
import type { Theme } from './themes.ts';

/** `dataBase64` is a whole data address. */
export interface Picture {
  dataBase64: string;
  filename: string;
  mimeType: string;
}

export interface AiAttachment {
  name: string;
  mimeType: string;
  role: 'logo' | 'photo' | 'document';
  /**
   * Optional like `text`, so code that reads an attachment has to check which of the two it
   * carries.
   */
  dataBase64?: string;
  text?: string;
}

export type DesignMode = 'customize' | 'suggest' | 'generate';

/**
 * `Required` makes a change send all four picked fields, even those optional in `PublicSite`; only
 * `website` may be left out.
 */
type SiteChanges = Required<Pick<PublicSite, 'slug' | 'status' | 'customDomain' | 'branding'>> & { website?: Website };
type Sandboxed = { sandboxNote?: string };
/**
 * `preview` is either `1` or absent, and the page arrives as a `Blob`, not as parsed JSON.
 */
type SitePageRequest = { query: { lang?: string; skip?: number; preview?: '1'; previewToken?: string }; reply: Blob };

/**
 * Interface merging adds these keys to those declared elsewhere; repeating a key with a different
 * type fails to compile.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/public-sites': { reply: { site?: PublicSite | null } };
    'PATCH /attorneys/public-sites': { body: SiteChanges; reply: PublicSite };
    'GET /attorneys/firm-themes': { reply: { themes?: (Partial<Theme> & { id: string; bodyFont?: string })[] } };
    'POST /attorneys/firm-site-templates/fork': {
      /**
       * The literal type means that a fork cannot be requested with `preserveCopy` false.
       */
      body: { themeKey: string; firmName?: string | undefined; preserveCopy: true };
      reply: { site?: PublicSite };
    };
    'POST /attorneys/firm-site-templates/design': {
      body: {
        mode: DesignMode;
        prompt: string;
        firmName: string;
        attachments: AiAttachment[];
        generateImages: boolean;
      };
      /**
       * Any field of the design may be missing, so it needs completing, as `wholeWebsite` does,
       * before it serves as a `Website`.
       */
      reply: Sandboxed & { website?: Partial<Website> };
      own: true;
    };
    'GET /attorneys/firm-site-copies': { reply: { copies?: SiteCopy[] }; own: true };
    'POST /attorneys/firm-site-copies/:copyId/restore': { body: {}; reply: { site?: PublicSite }; own: true };
    'POST /attorneys/generate-firm-page': {
      body: { pageType: string; firmName: string; practiceFocus?: string | undefined };
      reply: Sandboxed & { html?: string };
    };
    'POST /attorneys/firm-site-assets': { body: Picture; reply: { url?: string; assetUrl?: string } };

    'GET /attorneys/blog-posts': { reply: { posts?: BlogPost[] } };
    'POST /attorneys/blog-posts': { body: PostBody; reply: BlogPost; updates: boolean };
    'DELETE /attorneys/blog-posts/:postId': { own: true };
    'POST /attorneys/blog-posts/:postId/cover': { body: Picture; reply: BlogPost };
    'POST /attorneys/blog-posts/generate': {
      body: Pick<PostBody, 'postId' | 'status' | 'category'> & {
        prompt: string;
        mode: 'generate' | 'improve';
        existingTitle: string;
        existingHtml: string;
        save: boolean;
        generateCover: boolean;
      };
      reply: Sandboxed & { post?: BlogPost; draft?: AiPostDraft };
    };

    'GET /attorneys/firm-site/:slug/': SitePageRequest;
    'GET /attorneys/firm-site/:slug/:page': SitePageRequest & { own: true };
    'GET /attorneys/firm-site/:slug/blog/:post': SitePageRequest;
  }
}
