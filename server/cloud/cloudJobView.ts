/*
 * Turns a job record into the contract's CloudJob for one language: the stored fault code is
 * replaced by a readable text, and the schema's parse has the last word on the result.
 */
import { CloudJob } from '../../src/core/contracts/cloudStorage.ts';
import type { CloudFault, CloudJobRecord } from '../records/cloud.ts';

type Language = 'de' | 'ru';

/**
 * The Record types make a missing text a type error, so a new CloudFault needs both languages
 * here.
 */
const faultTexts: Readonly<Record<CloudFault, Readonly<Record<Language, string>>>> = {
  NO_PROVIDER: { de: 'Es ist kein Anbieter gespeichert.', ru: 'Провайдер не сохранён.' },
  SWITCHED_OFF: { de: 'Der Cloud-Upload ist ausgeschaltet.', ru: 'Выгрузка в облако выключена.' },
  CREDENTIALS_MISSING: { de: 'Es fehlen Zugangsdaten.', ru: 'Не хватает учётных данных.' },
  CREDENTIALS_REFUSED: {
    de: 'Der Anbieter hat die Zugangsdaten abgelehnt. Bitte prüfen Sie Passwort oder Token.',
    ru: 'Провайдер отклонил учётные данные. Проверьте пароль или токен.',
  },
  NOT_STORED: {
    de: 'Der Anbieter konnte die Datei nicht speichern.',
    ru: 'Провайдер не смог сохранить файл.',
  },
};

export function cloudJobView(job: CloudJobRecord, language: Language): CloudJob {
  // lastError comes after the spread, since the later member wins over the record's raw code.
  return CloudJob.parse({ ...job, lastError: describeFault(job.lastError, language) });
}

export function describeFault(fault: CloudFault | null, language: Language): string | null {
  return fault === null ? null : faultTexts[fault][language];
}
