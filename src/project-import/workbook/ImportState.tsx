import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { StatusLine } from '../finish/StatusLine.tsx';
import { isClosed } from '../wizard/importSteps.ts';
import '../engineering/engineering.css';
import { countErrors } from './groupIssues.ts';

const objectCounts = ['pops', 'schachts', 'muffes', 'kvzs', 'cables', 'evsUnits', 'spliceMapRows'] as const;

/** Shows the numbers of objects and issues in the workbook, and whether it can become a project. */
export function ImportState({ session }: { readonly session: ImportSession }) {
  const { t } = useTexts();
  const { summary, diff, sourceMetadata } = session;
  const { counts } = summary;
  const { primary, cascading } = countErrors(session);
  const isReady = summary.canApply === true && diff.canApply;
  return (
    <section className="panel">
      <h2>{t('projectImport.excel.heading')}</h2>
      {!isClosed(session) && (
        <StatusLine isGood={isReady} text={t(`projectImport.excel.${isReady ? 'ready' : 'blocked'}`)} />
      )}
      <FactList
        className="import-engineering-counts"
        facts={[
          [t('projectImport.validation.errorsCount'), counts.errorCount],
          [t('projectImport.validation.warningsCount'), counts.warningCount],
          [t('projectImport.validation.infosCount'), counts.infoCount],
          ...objectCounts.map((name) => [t(`projectImport.excel.counts.${name}`), counts[name]] as const),
          [t('projectImport.excel.sourceSpliceRows'), sourceMetadata.sourceRowCounts?.SpliceMap],
        ]}
      />
      {primary > 0 && cascading > 0 && (
        <p className="soft">{t('projectImport.excel.errorBreakdown', { primary, cascading })}</p>
      )}
    </section>
  );
}
