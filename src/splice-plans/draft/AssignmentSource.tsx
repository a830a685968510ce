import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { type ComponentProps, useState } from 'react';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { sourceDocumentsQuery } from '../sourceDocumentsQuery.ts';

interface Props {
  readonly projectId: string;
  /** An empty string if no document is chosen. */
  readonly documentId: string;
  readonly onDocument: (id: string) => void;
  readonly page: Omit<ComponentProps<typeof DecimalField>, 'label'>;
  readonly reference: ComponentProps<'textarea'>;
}

/** The fields for the source of a splice: document, page and reference. */
export function AssignmentSource(props: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('pop.sourceReference')} onDemand>
      <SourceFields {...props} />
    </CollapsibleSection>
  );
}

function SourceFields({ projectId, documentId, onDocument, page, reference }: Props) {
  const { t } = useTexts();
  const [listPage, setListPage] = useState(1);
  const documents = useQuery({
    ...sourceDocumentsQuery(projectId, listPage),
    placeholderData: keepPreviousData,
  });
  return (
    <div className="fields">
      <PagedSelect
        label={t('pop.sourceDocument')}
        noneLabel={t('notSpecified')}
        query={documents}
        page={listPage}
        onPage={setListPage}
        value={documentId}
        onChange={onDocument}
        describe={({ title, documentVersion }) => `${title} · ${documentVersion}`}
        isOptional
      />
      <DecimalField label={t('pop.sourcePage')} {...page} disabled={documentId === ''} />
      <label>
        {t('pop.sourceReference')}
        <TextArea {...reference} rows={2} maxLength={1000} />
      </label>
    </div>
  );
}
