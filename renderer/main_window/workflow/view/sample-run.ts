import { useTranslation } from 'react-i18next'
import type { WorkflowStep, WorkflowToolId } from '#shared/workflow'

const customers = [
  'Café Lindner',
  'Verlag Horn',
  'Praxis Dr. Aydin',
  'Stadtbibliothek',
  'Kita Regenbogen',
  'Weingut Brandt',
]

/** A run with many steps, for showing what people see of one. */
export const useSampleRun = () => {
  const isGerman = useTranslation().i18n.language.startsWith('de')
  const folder = isGerman ? 'Rechnungen 2026' : 'Invoices 2026'
  const bills = customers.map(
    (customer, index) => `C:\\Users\\Mia\\Downloads\\${2041 + index} ${customer}.pdf`,
  )
  const done: [WorkflowToolId, Partial<WorkflowStep>][] = [
    [
      'list_directory',
      { toolArgs: { dirPath: 'C:\\Users\\Mia\\Downloads' }, resultSummary: bills.join('\n') },
    ],
    ...bills.map((filePath): [WorkflowToolId, Partial<WorkflowStep>] => [
      'read_user_file',
      { toolArgs: { filePath }, resultSummary: '| Sum | Due |\n| - | - |\n| €960 | April 14 |' },
    ]),
    ['delete_path', { toolArgs: { path: `C:\\Users\\Mia\\${folder}` }, status: 'failed' }],
    ...bills.map((source): [WorkflowToolId, Partial<WorkflowStep>] => [
      'copy_path',
      {
        toolArgs: { source, destination: `C:\\Users\\Mia\\Documents\\${folder}\\04 April` },
        resultSummary: 'Copied, 84 KB.',
      },
    ]),
    ['open_webpage', { toolArgs: { url: 'https://bank.example/transactions' } }],
  ]
  const steps = done.map(
    ([toolName, rest], index): WorkflowStep => ({
      id: `${index}`,
      index,
      title: toolName,
      toolName,
      status: 'success',
      timestamp: index,
      ...rest,
    }),
  )
  const running: WorkflowStep = {
    id: 'running',
    index: steps.length,
    title: '',
    toolName: 'write_user_file',
    status: 'running',
    timestamp: steps.length,
    toolArgs: { filePath: `C:\\Users\\Mia\\Documents\\${folder}\\${isGerman ? 'Offen' : 'Unpaid'}.xlsx` },
  }
  const reply = isGerman
    ? 'Alle **22 Rechnungen** liegen jetzt nach Monaten sortiert in „Rechnungen 2026“. Drei sind noch offen:\n\n- Verlag Horn, 960 €\n- Atelier Nord, 520 €\n\nZu den Konditionen: https://bank.example/conditions.'
    : 'All **22 invoices** are now in “Invoices 2026”, sorted by month. Three are still unpaid:\n\n- Verlag Horn, €960\n- Atelier Nord, €520\n\nFor the conditions see https://bank.example/conditions.'
  return {
    steps,
    running,
    finished: [
      ...steps,
      { ...running, status: 'success' as const },
      { ...running, id: 'reply', toolName: 'respond_to_user', status: 'success' as const, title: reply },
    ],
    prompt: isGerman
      ? 'Sortiere die Rechnungen aus den Downloads nach Monaten in „Rechnungen 2026“ und stelle zusammen, was noch nicht bezahlt ist.'
      : 'Sort the invoices in Downloads into “Invoices 2026” by month, and make a table of what is still unpaid.',
    isGerman,
  }
}
