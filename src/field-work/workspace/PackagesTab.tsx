import { useEffect, useRef, useState } from 'react';
import { WorkObjectKind } from '../../core/contracts/work.ts';
import { isUsablePackage } from '../../offline/isUsablePackage.ts';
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
  const kindNames = { Kvz: 'KVz', Muffe: t('network.muffe'), Pop: t('pop.title') };
  return (
    <>
      <PreparationPanel userId={userId} packages={packages} address={address} {...actions} />
      <div className="package-cards">
        {packages
          .filter(({ deleted }) => !deleted)
          .map((stored) => (
            <PackageCard
              key={stored.project.id}
              stored={stored}
              onOpen={() => {
                selectProject(stored.project.id);
                setOpeningId(stored.project.id);
              }}
            />
          ))}
      </div>
      {open && category === 'cables' && <CableLinks stored={open} />}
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
    </>
  );
}
