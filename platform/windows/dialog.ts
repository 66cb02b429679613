/** A window with two boxes of one name. */
import koffi from 'koffi'

const user = koffi.load('user32.dll')
const create: (...values: unknown[]) => number = user.func(
  'intptr_t __stdcall CreateWindowExW(uint32_t extended, str16 kind, str16 title, uint32_t style, int x, int y, int width, int height, intptr_t parent, intptr_t menu, intptr_t program, void *data)',
)
const takeMessage: (...values: unknown[]) => number = user.func(
  'int __stdcall PeekMessageW(void *message, intptr_t window, uint32_t first, uint32_t last, uint32_t how)',
)
const dispatch: (message: Buffer) => number = user.func('intptr_t __stdcall DispatchMessageW(void *message)')

const OVERLAPPED = 0x10cf0000
const CHECK_BOX = 0x50010003
const window = create(0, '#32770', 'Fonts', OVERLAPPED, 300, 300, 300, 200, 0, 0, 0, null)
for (const y of [20, 60]) create(0, 'Button', 'Bold', CHECK_BOX, 20, y, 200, 20, window, 0, 0, null)

const message = Buffer.alloc(48)
const TAKE = 1
const TURN_MS = 10
setInterval(() => {
  while (takeMessage(message, 0, 0, 0, TAKE)) dispatch(message)
}, TURN_MS)
