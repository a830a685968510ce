import { StepBar } from '../../core/ui/StepBar.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { IMPORT_STEPS } from './importSteps.ts';
import type { ImportWork } from './useImportWork.ts';

/** The steps of an import. The user can only select those that are currently possible. */
export function ImportSteps({ work }: { readonly work: ImportWork }) {
  const { t } = useTexts();
  return (
    <StepBar
      label={t('importApplication.stepsLabel')}
      steps={IMPORT_STEPS}
      current={work.step}
      nameOf={(step) => t(`importApplication.steps.${step}`)}
      isOpen={(step) => !work.isWriting && work.canOpen(step)}
      onStep={work.goTo}
    />
  );
}
