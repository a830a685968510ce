import { useFocusOnChange } from './useFocusOnChange.ts';

/**
 * A visually hidden name above the content of a step. It gets the focus when the step changes, so that the user
 * continues at the top of the new step.
 */
export function StepStart({ name }: { readonly name: string }) {
  return (
    <p ref={useFocusOnChange<HTMLParagraphElement>(name)} tabIndex={-1} className="read-out step-start">
      {name}
    </p>
  );
}
