import { useTexts } from '../../translations/useTexts.ts';
import { IMPORT_STEPS } from './importSteps.ts';
import type { ImportWork } from './useImportWork.ts';

/** The way from a document into the project, as far as it is open. */
export function ImportSteps({ work }: { readonly work: ImportWork }) {
  const { t } = useTexts();
  return (
    <nav className="import-steps" aria-label={t('importApplication.stepsLabel')}>
      {IMPORT_STEPS.map((step) => (
        <button
          key={step}
          type="button"
          aria-current={step === work.step ? 'step' : undefined}
          disabled={work.isWriting || !work.canOpen(step)}
          onClick={() => work.goTo(step)}
        >
          <span className="step-number" aria-hidden>
            {step}
          </span>
          <span className="step-name">{t(`importApplication.steps.${step}`)}</span>
        </button>
      ))}
    </nav>
  );
}
