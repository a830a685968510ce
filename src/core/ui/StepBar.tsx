import { Check } from 'lucide-react';

interface Props<Step> {
  readonly label: string;
  readonly steps: readonly Step[];
  readonly current: Step;
  readonly nameOf: (step: Step) => string;
  readonly isOpen: (step: Step) => boolean;
  readonly onStep: (step: Step) => void;
}

/** The steps of a longer task. Only open steps can be selected. */
export function StepBar<Step extends string | number>(props: Props<Step>) {
  const { label, steps, current, nameOf, isOpen, onStep } = props;
  const position = steps.indexOf(current);
  return (
    <nav className="step-bar" aria-label={label}>
      {steps.map((step, index) => (
        <button
          key={step}
          type="button"
          aria-current={step === current ? 'step' : undefined}
          disabled={!isOpen(step)}
          onClick={() => onStep(step)}
        >
          <span className="step-number" aria-hidden>
            {index < position ? <Check size={16} /> : index + 1}
          </span>
          <span className="step-name">{nameOf(step)}</span>
        </button>
      ))}
    </nav>
  );
}
