import './spinner.css';

/** A bare turning ring. Whoever shows it says in words what is being waited for. */
export function Spinner() {
  return <span class="spinner" aria-hidden="true" />;
}
