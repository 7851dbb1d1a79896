import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { classNames } from '#ui/class-names.ts';
import { BrandMark, type ProductBrand } from './brand-mark.tsx';
import { LanguageToggle } from './language-toggle.tsx';
import { ProductShowcase } from './product-showcase.tsx';
import './auth-frame.css';

interface AuthFrameProps {
  title: string;
  description?: ComponentChildren;
  /** Another product's name and icon. The business suite's showcase is then left out. */
  brand?: ProductBrand | undefined;
  /** The other way in, below the form: "New here? Create an account". */
  alternative?: ComponentChildren;
  children?: ComponentChildren;
}

/** The frame of every way in: signing in, signing up, a portal's door. */
export function AuthFrame({ title, description, brand, alternative, children }: AuthFrameProps) {
  return (
    <div class={classNames('auth-frame', brand && 'is-plain')}>
      <div class="auth-column">
        <header>
          <BrandMark brand={brand} />
          <LanguageToggle />
        </header>
        <main>
          <div class="auth-heading">
            <h1>{title}</h1>
            {description && <p>{description}</p>}
          </div>
          {children}
          {alternative && <p class="auth-alternative">{alternative}</p>}
        </main>
        <footer>
          <span>© {new Date().getFullYear()} Vexla</span>
          <a href={pageAddress('/consent/')}>{lang('Privacy & Consent Requests', 'Maombi ya Faragha na Ridhaa')}</a>
        </footer>
      </div>
      {!brand && <ProductShowcase />}
    </div>
  );
}
