import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { UniversalConflictPanel } from '../conflicts/UniversalConflictPanel.tsx';
import { EngineeringImportReview } from '../engineering/EngineeringImportReview.tsx';
import { ImportErrors } from '../finish/ImportErrors.tsx';
import { StatusLine } from '../finish/StatusLine.tsx';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
}

/** Tells what is wrong with a workbook, and mends it. */
export function ExcelErrorEditor(props: Props) {
  const { errors } = props.session;
  const { t } = useTexts();
  const isGood = errors.length === 0;
  return (
    <>
      <EngineeringImportReview {...props} />
      <section className="panel">
        <h2>{t('projectImport.excel.heading')}</h2>
        <StatusLine isGood={isGood} text={t(`projectImport.excel.${isGood ? 'ready' : 'blocked'}`)} />
      </section>
      <ImportErrors errors={errors} />
      <UniversalConflictPanel {...props} onOpenSourceRow={() => {}} />
      <ComingScreen title={t('projectImport.excel.sourceRows')} />
    </>
  );
}
