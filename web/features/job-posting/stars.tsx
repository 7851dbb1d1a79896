/*
 * Draws a row of five star buttons and hands the clicked number to onRate, leaving the caller to
 * pass the new rating back.
 */
import { Star } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import './stars.css';

const STARS = [1, 2, 3, 4, 5];

interface StarsProps {
  rating: number;
  onRate: (stars: number) => unknown;
  'data-rating'?: string;
}

/**
 * A rating of 3 lights stars 1 to 3 but marks only the third as pressed. The remaining props land
 * on the wrapping element.
 */
export function Stars({ rating, onRate, ...marker }: StarsProps) {
  return (
    <div class="stars" {...marker}>
      {STARS.map((stars) => (
        <button
          type="button"
          class={classNames('star', stars <= rating && 'on')}
          data-val={stars}
          aria-label={lang(`${stars} of 5 stars`, `Nyota ${stars} kati ya 5`)}
          aria-pressed={stars === rating}
          onClick={() => onRate(stars)}
        >
          <Star size={22} aria-hidden="true" />
        </button>
      ))}
    </div>
  );
}
