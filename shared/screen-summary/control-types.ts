/** How the control types of a snapshot are spoken of; every other type goes by its own name. */
const roleWords: Readonly<Record<string, string>> = {
  Button: 'button',
  SplitButton: 'button',
  Hyperlink: 'link',
  Edit: 'field',
  CheckBox: 'checkbox',
  RadioButton: 'radio button',
  ComboBox: 'dropdown',
  MenuItem: 'menu item',
  TabItem: 'tab',
  ListItem: 'item',
  TreeItem: 'tree item',
  DataItem: 'row',
  HeaderItem: 'column header',
  Slider: 'slider',
  Spinner: 'spinner',
  Document: 'document',
  Image: 'image',
}
export const roleWord = (controlType: string): string => roleWords[controlType] ?? controlType.toLowerCase()

export const sectionTitles: Readonly<Record<string, string>> = {
  Window: 'Dialog',
  Menu: 'Menu',
  MenuBar: 'Menu bar',
  ToolBar: 'Toolbar',
  AppBar: 'Toolbar',
  Tab: 'Tabs',
  List: 'List',
  Tree: 'Tree',
  Table: 'Table',
  DataGrid: 'Table',
  Header: 'Header',
  StatusBar: 'Status bar',
  Document: 'Page',
  Group: 'Group',
  Pane: 'Panel',
  Custom: 'Section',
}
/** They only make a section when they have a name and hold more than one thing. */
export const groupingTypes = new Set(['Group', 'Pane', 'Custom'])

export const neverShownTypes = new Set(['ScrollBar', 'Thumb', 'Separator', 'TitleBar', 'ToolTip'])
/** Never listed as controls, whatever a program says about them. */
export const passiveTypes = new Set(['Text', 'Image', 'Separator', 'StatusBar', 'ToolTip', 'Document'])
export const containerTypes = new Set([
  'Group',
  'Custom',
  'Pane',
  'Window',
  'List',
  'Tree',
  'Table',
  'DataGrid',
  'ToolBar',
  'MenuBar',
  'Menu',
  'Tab',
  'Header',
  'AppBar',
])
export const listItemTypes = new Set(['ListItem', 'TreeItem', 'DataItem'])
