const interactiveTypes = new Set([
  'Button',
  'CheckBox',
  'ComboBox',
  'DataItem',
  'Edit',
  'HeaderItem',
  'Hyperlink',
  'ListItem',
  'MenuItem',
  'RadioButton',
  'Slider',
  'Spinner',
  'SplitButton',
  'TabItem',
  'TreeItem',
])

/** Whether people press or fill in controls of this kind. */
export const isInteractiveType = (controlType: string): boolean => interactiveTypes.has(controlType)
