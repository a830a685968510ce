import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { useIsWide } from '../../core/platform/useIsWide.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import '../shared/importCounts.css';

/**
 * Shows the project's details and the numbers of its objects, in little space: the lists below are more important.
 */
export function PreviewFacts({ session }: { readonly session: ImportSession }) {
  const { t, locale } = useTexts();
  const isWide = useIsWide();
  const { previewModel: model, sourceMetadata: source, summary, sourceFilename, validatedAt } = session;
  const { counts, valid } = summary;
  const pop = model?.pops[0];
  const name = model?.project.name || source.projectName || '—';
  const locality = model?.project.locality || source.locality || '—';
  const status = (
    <StatusBadge
      status={valid ? 'COMPLETED' : 'BLOCKED'}
      label={t(valid ? 'projectImport.preview.statusValid' : 'projectImport.preview.statusErrors')}
    />
  );
  const overview = (
    <section>
      <h2 className="read-out">{t('projectImport.preview.metricsTitle')}</h2>
      <FactList
        className="import-counts"
        facts={[
          [t('projectImport.preview.metrics.kvz'), counts.kvzs],
          [t('projectImport.preview.metrics.schacht'), counts.schachts],
          [t('projectImport.preview.metrics.muffe'), counts.muffes],
          [t('projectImport.preview.metrics.pop'), counts.pops],
          [t('projectImport.preview.metrics.evs'), counts.evsUnits],
          [t('projectImport.preview.metrics.cables'), counts.cables],
          [t('projectImport.preview.metrics.tubes'), counts.cableTubes],
          [t('projectImport.preview.metrics.spliceRows'), counts.spliceMapRows],
        ]}
      />
    </section>
  );
  return (
    <>
      <CollapsibleSection
        title={
          <span>
            {t('projectImport.preview.projectInfo')}
            <small>
              {name} · {locality}
            </small>
          </span>
        }
        className="import-facts"
      >
        <FactList
          facts={[
            [t('projectImport.preview.projectName'), name],
            [t('projectImport.preview.locality'), locality],
            [
              t('projectImport.preview.popDesignation'),
              pop?.designation || source.popDesignations?.join(', ') || '—',
            ],
            [t('projectImport.preview.popAddress'), pop?.address || '—'],
            [t('projectImport.preview.version'), source.documentVersion || '—'],
            [t('projectImport.preview.sourceFile'), sourceFilename],
            [t('projectImport.preview.analyzedAt'), formatDateTime(validatedAt, locale) || '—'],
            [t('projectImport.preview.validationStatus'), status],
          ]}
        />
        {!isWide && overview}
      </CollapsibleSection>
      {isWide && overview}
    </>
  );
}
