import { useEffect, useRef, useState } from 'react';
import { WorkObjectKind } from '../../core/contracts/work.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { describeExpiry } from '../../offline/packages/describeExpiry.ts';
import { isExpiredCopy } from '../../offline/packages/isExpiredCopy.ts';
import { isUsablePackage } from '../../offline/packages/isUsablePackage.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SmartObjectList } from '../remaining/SmartObjectList.tsx';
import { PackageCard } from './PackageCard.tsx';
import { CableLinks, SpliceLinks } from './PackageLinks.tsx';
import { PreparationPanel } from './PreparationPanel.tsx';
import type { FieldActions } from './useFieldActions.ts';
import type { FieldAddress } from './useFieldAddress.ts';
import type { FieldDevice } from './useFieldDevice.ts';

interface Props extends Pick<FieldActions, 'isBusy' | 'runFieldAction'> {
  readonly userId: string;
  readonly device: FieldDevice;
  readonly address: FieldAddress;
}

/** The projects on the device, and the objects of the selected one. */
export function PackagesTab({ userId, device, address, ...actions }: Props) {
  const { t } = useTexts();
  const { packages, operations } = device;
  const { projectId, category, kind, chooseKind, selectProject, openObject } = address;
  const selected = packages.find(({ project }) => project.id === projectId);
  const open = selected && isUsablePackage(selected) ? selected : undefined;
  const [openingId, setOpeningId] = useState<string>();
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (openingId === undefined || openingId !== open?.project.id) return;
    list.current?.scrollIntoView();
    setOpeningId(undefined);
  }, [openingId, open]);

  function openPackage(id: string) {
    selectProject(id);
    setOpeningId(id);
  }

  const kindNames = { Kvz: 'KVz', Muffe: t('network.muffe'), Pop: t('pop.title') };
  const drawCard = (stored: StoredPackage) => (
    <PackageCard key={stored.project.id} stored={stored} onOpen={() => openPackage(stored.project.id)} />
  );
  const others = packages.filter((stored) => !stored.deleted && stored !== selected);
  const otherCards = <div className="package-cards">{others.map(drawCard)}</div>;
  const preparation = (
    <PreparationPanel
      key="preparation" // keeps the panel mounted when a project is selected
      userId={userId}
      packages={packages}
      address={address}
      isTrashed={Boolean(selected?.deleted)}
      {...actions}
    />
  );
  // Without a selected project, the stored projects come first.
  if (projectId === undefined) {
    return (
      <>
        {others.length > 0 && otherCards}
        {preparation}
      </>
    );
  }
  return (
    <>
      {preparation}
      {selected && !selected.deleted && drawCard(selected)}
      {selected && isExpiredCopy(selected) && (
        <p role="status" className="work-warning">
          {describeExpiry(selected)}
        </p>
      )}
      {open && category === 'cables' && <CableLinks stored={applyPendingOperations(open, operations)} />}
      {open && category === 'splices' && <SpliceLinks stored={open} />}
      {open && category === undefined && (
        <div ref={list} className="package-objects">
          <div className="tabs">
            {WorkObjectKind.options.map((option) => (
              <button
                key={option}
                type="button"
                aria-pressed={option === kind}
                onClick={() => chooseKind(option)}
              >
                {kindNames[option]}
              </button>
            ))}
          </div>
          <SmartObjectList
            workPackage={open}
            kind={kind ?? 'Kvz'}
            operations={operations}
            offline
            onOpen={({ id }) => openObject(open.project.id, id)}
          />
        </div>
      )}
      {others.length > 0 && (
        <CollapsibleSection title={t('offlineField.tabs.packages')}>{otherCards}</CollapsibleSection>
      )}
    </>
  );
}
