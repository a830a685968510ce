import { useQuery } from '@tanstack/react-query';
import { useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { FormToggle } from '../../editing/forms/FormToggle.tsx';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { RemainingWorkList } from '../../field-work/remaining/RemainingWorkList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PlacedHeader } from '../PlacedHeader.tsx';
import { NewMuffeForm } from './NewMuffeForm.tsx';
import { nameSchacht } from './nameSchacht.ts';
import { SchachtBackLink } from './SchachtBackLink.tsx';
import { schachtQuery } from './schachtQueries.ts';

/** One manhole: its position, its note, and the closures in it. */
export function SchachtScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { id: projectId = '', schachtId = '' } = useParams();
  const query = useQuery({ ...schachtQuery(projectId, schachtId), refetchInterval: 30_000 });
  const schacht = useShownRecord(query);
  if (!schacht) {
    return (
      <>
        <SchachtBackLink projectId={projectId} />
        <QueryState query={query} />
      </>
    );
  }
  return (
    <>
      <SchachtBackLink projectId={projectId} />
      <PlacedHeader
        eyebrow={`${t('schachts')} · ${t('network.muffeCount', { count: schacht.muffeCount })}`}
        title={nameSchacht(schacht)}
        place={schacht}
        measured={{
          projectId,
          kind: 'Schacht',
          objectId: schacht.id,
          label: nameObject({ label: schacht.number, address: schacht.address, kind: 'Schacht' }),
          version: schacht.version,
        }}
        query={query}
      />
      {schacht.note && (
        <section className="panel">
          <h2>{t('network.schachtNote')}</h2>
          <p className="written">{schacht.note}</p>
        </section>
      )}
      <FormToggle title={t('muffen')} label={t('network.newMuffe')}>
        {(close) => <NewMuffeForm schacht={schacht} onCancel={close} />}
      </FormToggle>
      <RemainingWorkList projectId={projectId} kind="Muffe" schachtId={schachtId} />
      <ObjectEditTools
        projectId={projectId}
        kind="Schacht"
        id={schacht.id}
        canEdit={user.role === 'ADMIN'}
        withoutNote
      />
      <HistoryPanel projectId={projectId} schachtId={schacht.id} />
    </>
  );
}
