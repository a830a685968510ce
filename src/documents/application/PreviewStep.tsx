import { useState } from 'react';
import type { ApplicationPreview } from '../../core/contracts/importApplication.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { cutPage, PagedList } from '../../core/ui/PagedList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { DocumentFocus } from '../workspace/useDocumentFocus.ts';
import { describeValue, listFacts, nameItemField, nameKind, nameReason } from './describeValues.ts';
import { ShowSource } from './ItemRow.tsx';
import { isApplicable } from './importSteps.ts';
import type { ImportWork } from './useImportWork.ts';

interface Props {
  readonly work: ImportWork;
  readonly preview: ApplicationPreview;
  readonly focus: DocumentFocus;
}

/** Shows what the import would change in the project. */
export function PreviewStep({ work, preview, focus }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const { selectedCount: selected, blocked, skipped } = preview;
  const missing = t(blocked > 0 ? 'importApplication.errors.IMPORT_BLOCKED' : 'planning.chooseFirst');
  const query = {
    data: cutPage(preview.items, page),
    error: null,
    isFetching: false,
    refetch: async () => undefined,
  };
  return (
    <>
      <h2 className="read-out">{t('importApplication.preview')}</h2>
      <p>{t('importApplication.previewCounts', { selected, blocked, skipped })}</p>
      <PagedList query={query} page={page} onPage={setPage}>
        {(items) => (
          <div className="panel import-items">
            {items.map((item) => (
              <PreviewItem key={item.id} item={item} work={work} focus={focus} />
            ))}
          </div>
        )}
      </PagedList>
      <div className="actions">
        <GatedButton
          className="primary"
          isRunning={work.isWriting}
          disabledReason={isApplicable(preview) ? undefined : missing}
          onClick={() => work.goTo(5)}
        >
          {t('importApplication.steps.5')}
        </GatedButton>
      </div>
    </>
  );
}

interface ItemProps {
  readonly item: ApplicationPreview['items'][number];
  readonly work: ImportWork;
  readonly focus: DocumentFocus;
}

function PreviewItem({ item, work: { names }, focus }: ItemProps) {
  const { t, locale } = useTexts();
  const differences = Object.entries(item.differences);
  return (
    <article>
      <h3>
        {nameKind(item.objectType)} · {t(`importApplication.actions.${item.action}`)}
      </h3>
      {item.reasons.length > 0 && <p>{item.reasons.map(nameReason).join(' · ')}</p>}
      <FactList facts={listFacts(item.fields, names, locale)} />
      {differences.length > 0 && (
        <div className="work-warning">
          <p>{t('importApplication.existingDifference')}</p>
          <ul>
            {differences.map(([field, { existing, proposed }]) => (
              <li key={field}>
                <b>{nameItemField(field)}</b> {t('importApplication.existing')}:{' '}
                {describeValue(field, existing, names, locale)} · {t('importApplication.proposed')}:{' '}
                {describeValue(field, proposed, names, locale)}
              </li>
            ))}
          </ul>
        </div>
      )}
      <ShowSource item={item} focus={focus} />
    </article>
  );
}
