import { useContext } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { DirectionsConfirmationInput, MuffeCableWork, MuffeDetail } from '../../core/contracts/muffe.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { FormToggle } from '../../editing/forms/FormToggle.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useRemovedRows } from '../../editing/forms/useRemovedRows.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ToggleSaveCheckbox } from '../ToggleSaveCheckbox.tsx';
import { ConnectionPicker } from './directions/ConnectionPicker.tsx';
import { DirectionCard } from './directions/DirectionCard.tsx';
import { dataDraftKey, lineDraftKey } from './directions/directionDrafts.ts';
import { muffePath } from './muffePath.ts';
import { nameDirectionCable } from './nameDirection.ts';
import { muffeQuery } from './useMuffe.ts';
import { useMuffeWorks } from './useMuffeWorks.ts';

interface Props {
  readonly muffe: MuffeDetail;
  readonly user: User;
}

/** The directions of a closure, and whether their list is complete. */
export function MuffeDirections({ muffe, user }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useListPage();
  const isAdmin = user.role === 'ADMIN';
  const works = useMuffeWorks(muffe, page);
  const { unsavedChanges } = useContext(LeaveGuardContext);
  // The office may replace a cable while a colleague is changing its direction. All others disappear at once, since the
  // user may have removed them.
  const removed = useRemovedRows(`${muffe.id} ${page}`, works).filter((work) =>
    [dataDraftKey(work), lineDraftKey(work)].some(unsavedChanges.areIn),
  );
  const items = works.data && [...works.data.items, ...removed];
  const atMuffe = useCablesAt(muffe.projectId, { type: 'MUFFE', id: muffe.id });
  const shownCards = useGuardedPart();
  const title = `${t('network.directions')} · ${muffe.workCount}`;
  return (
    <>
      <Composition muffe={muffe} />
      {isAdmin ? (
        <FormToggle title={title} label={t('network.addConnection')} isQuiet>
          {(close) => <ConnectionPicker muffe={muffe} onDone={close} />}
        </FormToggle>
      ) : (
        <h2>{title}</h2>
      )}
      <section className="panel">
        <PagedList
          query={{ ...works, data: items && { items, total: works.data.total || items.length } }}
          page={page}
          onPage={(...turn) => shownCards.askBefore(() => setPage(...turn))}
        >
          {(rows) => (
            <DirtyFlagContext value={shownCards.report}>
              <DirectionHeads works={rows} />
              <ul className="rows directions">
                {rows.map((work) => (
                  <DirectionCard
                    key={work.id}
                    work={work}
                    cableName={nameDirectionCable(work, atMuffe)}
                    page={page}
                    isAdmin={isAdmin}
                  />
                ))}
              </ul>
            </DirtyFlagContext>
          )}
        </PagedList>
        <p className="soft">{t('network.independentSideHint')}</p>
      </section>
    </>
  );
}

/** Column headings for wide screens. Hidden from screen readers, which read the same words in each row. */
function DirectionHeads({ works }: { readonly works: readonly MuffeCableWork[] }) {
  const { t } = useTexts();
  const isPlanned = works.every(({ splicingSource }) => splicingSource === 'PLAN');
  return (
    <div className="direction-heads" aria-hidden>
      <span className="ticks">
        <span>{t('network.prepared')}</span>
        <span>{t(isPlanned ? 'pop.directionPlanReady' : 'network.spliced')}</span>
        <span>{t('cableLabelInstalled')}</span>
      </span>
      <span>{t('cableLength')}</span>
    </div>
  );
}

/** Lets the user confirm that the list contains all connections. */
function Composition({ muffe }: Pick<Props, 'muffe'>) {
  const { t } = useTexts();
  const { connectionsConfirmed, confirmationVersion, workCount } = muffe;
  return (
    <CollapsibleSection
      className="composition"
      title={
        <span>
          {t('network.composition')}
          <small className={connectionsConfirmed ? undefined : 'left'}>
            {connectionsConfirmed
              ? `✓ ${t('network.connectionsConfirmed')}`
              : t('remaining.categories.CONNECTIONS')}
          </small>
        </span>
      }
    >
      <p className="soft">{t('network.confirmHint')}</p>
      <ToggleSaveCheckbox
        label={t('network.connectionsConfirmed')}
        checked={connectionsConfirmed}
        version={confirmationVersion}
        disabled={workCount === 0}
        person={muffe.confirmedBy}
        date={muffe.confirmedAt ?? muffe.updatedAt}
        createWrite={(confirmed, version) =>
          serverWrite<DirectionsConfirmationInput>(
            'PATCH',
            joinPaths(muffePath(muffe), apiPath`/confirmation`),
            { confirmed, version },
            searchChange(muffeQuery(muffe), (now) => ({ confirmed: now.connectionsConfirmed })),
          )
        }
      />
      {workCount === 0 && <p role="alert">{t('network.emptyDirections')}</p>}
    </CollapsibleSection>
  );
}
