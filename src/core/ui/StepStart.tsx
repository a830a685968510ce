import { useFocusOnChange } from './useFocusOnChange.ts';

/** Stands above what a step shows: whoever goes on from the end of one step begins at the top of the next. */
export function StepStart({ name }: { readonly name: string }) {
  return (
    <p ref={useFocusOnChange<HTMLParagraphElement>(name)} tabIndex={-1} className="read-out step-start">
      {name}
    </p>
  );
}
